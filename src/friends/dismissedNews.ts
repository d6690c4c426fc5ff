import { textList } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'
import type { InboxItem } from './groveStore.tsx'

/** More than can come in a month, which is how far back the cloud tells news again after a sign-in or to a new PC. */
const MOST = 200

/** The ids of the news that the person has taken off the bell, on any of their PCs. */
export const dismissedNews = storedValue<readonly string[]>({
  key: 'grove_dismissed',
  fallback: [],
  parse: textList,
  follows: true,
})

/** The others leave the bell in the cloud. */
export function rememberDismissed({ id, kind }: InboxItem): void {
  if (kind === 'accepted' || kind === 'joined' || kind === 'goal')
    dismissedNews.set((ids) => [...ids, id].slice(-MOST))
}
