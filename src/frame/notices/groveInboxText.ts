import type { SocialNotice } from '@bridge/grove.ts'
import type { LeafWord } from '@bridge/groveRules.ts'
import { quotedTitle } from '@/dates/dates.ts'
import { leafWordLabels } from '@/friends/leafWords.ts'
import type { InboxItem } from '@/friends/groveStore.tsx'

const leafLabel = (word: string): string =>
  Object.hasOwn(leafWordLabels, word) ? leafWordLabels[word as LeafWord] : leafWordLabels.nice

export function sharedGoalText(notice: SocialNotice): string {
  const goal = quotedTitle(notice.title || 'a shared goal')
  switch (notice.type) {
    case 'removed':
      return `You were removed from ${goal}. It is no longer on this PC.`
    case 'ended':
      return `${goal} is no longer shared. Open it to keep a copy.`
    case 'owner':
      return notice.mine
        ? `You are now the owner of ${goal}.`
        : `${notice.ownerName || 'Someone'} is now the owner of ${goal}.`
  }
}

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
      return `${name} joined ${item.title ? quotedTitle(item.title) : 'what you shared'}.`
    case 'leaf':
      return `${name} sent you a leaf: ${leafLabel(item.word)}.`
    case 'goal':
      return sharedGoalText(item.notice)
    default:
      // A newer cloud may send kinds that this version does not know.
      return name
  }
}
