/** Of a change of the tasks store: false when the store has put it back and said so. */
export const isSaved = (change: Promise<unknown>): Promise<boolean> =>
  change.then(
    () => true,
    () => false,
  )
