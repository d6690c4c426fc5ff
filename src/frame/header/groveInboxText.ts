import { leafWordLabels, type InboxItem, type LeafWord } from '@/grove/groveStore.tsx'

const leafLabel = (word: string): string =>
  Object.hasOwn(leafWordLabels, word) ? leafWordLabels[word as LeafWord] : leafWordLabels.nice

/** One line about a Grove item, for the bell and for its desktop notice. */
export function groveInboxText(item: InboxItem): string {
  const name = ('name' in item && item.name) || ('from' in item && item.from?.name) || 'Someone'
  switch (item.kind) {
    case 'request':
      return `${name} wants to grow with you.`
    case 'accepted':
      return `You're growing with ${name} now.`
    case 'invite':
      return `${name} invited you to grow ${item.itemKind === 'habit' ? 'a habit' : 'a goal'} together: ${item.title}.`
    case 'joined':
      return `${name} joined what you shared.`
    case 'leaf':
      return `${name} sent you a leaf: ${leafLabel(item.word)}.`
    default:
      // A newer cloud may send kinds that this version does not know.
      return name
  }
}
