/**
 * Remembers what was made of each row. Rows are never changed in place, so a pure function of one row need run only once
 * for it, however often a screen is drawn.
 */
export function onceForEach<Row extends object, T>(read: (row: Row) => T): (row: Row) => T {
  const known = new WeakMap<Row, { readonly value: T }>()
  return (row) => {
    let entry = known.get(row)
    if (!entry) known.set(row, (entry = { value: read(row) }))
    return entry.value
  }
}
