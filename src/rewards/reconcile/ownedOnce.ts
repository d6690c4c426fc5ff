export const secondRoomId = 'room-second'

/** The name of a thing of which nobody can have two; nothing for any other. */
export function nameOfOwnedOnce(itemId: string): string | undefined {
  if (itemId === secondRoomId) return 'A second room'
  return itemId.startsWith('garden-land-') ? 'A patch of land' : undefined
}
