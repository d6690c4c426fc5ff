/** Rows made on several PCs meet in one cloud copy, so an id must be unique everywhere. */
export const newId = (): string => crypto.randomUUID()
