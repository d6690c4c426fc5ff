type Stamped = { readonly id: string; readonly updated_at: string }

/**
 * The rows that `stamps` name, in their order. `read` is asked only for those that `known` does not hold as they are now:
 * a list of thousands follows each keystroke that is saved.
 */
export async function readChanged<Row extends Stamped>(
  stamps: readonly Stamped[],
  known: readonly Row[],
  read: (ids: readonly string[]) => Promise<readonly Row[]>,
): Promise<Row[]> {
  const rows = new Map(known.map((row) => [row.id, row]))
  const changed = stamps.filter(({ id, updated_at }) => rows.get(id)?.updated_at !== updated_at)
  if (changed.length > 0) for (const row of await read(changed.map(({ id }) => id))) rows.set(row.id, row)
  return stamps.flatMap(({ id }) => rows.get(id) ?? [])
}
