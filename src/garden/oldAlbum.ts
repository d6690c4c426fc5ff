import { isRecord } from '@/platform/pageStorage.ts'
import { listOf } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'

export type PressedFlower = {
  readonly id: string
  readonly species: string
  readonly variant?: string
  readonly pressedAt: string
}

const albumLimit = 300

const isFlower = (entry: unknown): entry is PressedFlower => isRecord(entry) && Boolean(entry.id)

/** Older versions pressed flowers into an album. It is only read now. */
export const oldAlbum = storedValue<readonly PressedFlower[]>({
  key: 'garden_album',
  fallback: [],
  parse: listOf(isFlower),
  follows: true,
  merge: joinAlbums,
})

export function joinAlbums(
  ours: readonly PressedFlower[],
  theirs: readonly PressedFlower[],
): readonly PressedFlower[] {
  const flowers = new Map([...theirs, ...ours].map((flower) => [flower.id, flower]))
  return [...flowers.values()]
    .sort((a, b) => (String(a.pressedAt) < String(b.pressedAt) ? -1 : 1))
    .slice(-albumLimit)
}
