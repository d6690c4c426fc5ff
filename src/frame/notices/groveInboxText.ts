import type { LeafWord } from '@bridge/groveRules.ts'
import { leafWordLabels } from '@/friends/leafWords.ts'
import type { InboxItem } from '@/friends/groveStore.tsx'

const leafLabel = (word: string): string =>
  Object.hasOwn(leafWordLabels, word) ? leafWordLabels[word as LeafWord] : leafWordLabels.nice

/** The one line that the bell and the desktop notice show of an inbox item. */
export function groveInboxText(item: InboxItem): string {
  const name = ('name' in item && item.name) || ('from' in item && item.from?.name) || 'Someone'
  switch (item.kind) {
    case 'request':
      return `${name} wants to grow with you.`
    case 'accepted':
      return `You're growing with ${name} now.`
    case 'invite': {
      const what = item.itemKind === 'habit' ? 'a habit' : 'a goal'
      return `${name} invited you to grow ${what} together: ${item.title}.`
    }
    case 'joined':
      return `${name} joined what you shared.`
    case 'leaf':
      return `${name} sent you a leaf: ${leafLabel(item.word)}.`
    default:
      // A newer cloud may send kinds that this version does not know.
      return name
  }
}
