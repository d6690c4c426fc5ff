import type { Row } from '@bridge/appBridge.ts'

function isSameRow(a: Row, b: Row): boolean {
  if (a === b) return true
  for (const column in b) if (a[column] !== b[column]) return false
  return true
}

/** Unchanged rows, and an unchanged list, stay the same objects, so a reload redraws only what changed. */
export function keepSame<T extends Row>(previous: readonly T[], loaded: readonly T[]): readonly T[] {
  const known = new Map(previous.map((row) => [row.id, row]))
  const rows = loaded.map((row) => {
    const same = known.get(row.id ?? null)
    return same && isSameRow(same, row) ? same : row
  })
  return rows.length === previous.length && rows.every((row, index) => row === previous[index])
    ? previous
    : rows
}
