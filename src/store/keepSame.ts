import type { Row } from '@bridge/appBridge.ts'

function isSameRow(a: Row, b: Row): boolean {
  if (a === b) return true
  for (const column in b) if (a[column] !== b[column]) return false
  return true
}

/** Unchanged rows, and an unchanged list, stay the same objects, so a reload redraws only what changed. */
export function keepSame<T extends Row>(previous: readonly T[], loaded: readonly T[]): readonly T[] {
  let known: Map<unknown, T> | undefined
  const rows = loaded.map((row, index) => {
    // Nearly every row stands where it stood; the map is for lists that have moved.
    const before = previous[index]
    const same =
      before && before.id === row.id
        ? before
        : (known ??= new Map(previous.map((entry) => [entry.id, entry]))).get(row.id)
    return same && isSameRow(same, row) ? same : row
  })
  return rows.length === previous.length && rows.every((row, index) => row === previous[index])
    ? previous
    : rows
}
