/** Of a change whose store puts it back and says so when it fails. */
export const isSaved = (change: Promise<unknown>): Promise<boolean> =>
  change.then(
    () => true,
    () => false,
  )
