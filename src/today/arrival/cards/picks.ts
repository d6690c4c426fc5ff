export const arrivalPickLimit = 3

/** With room for one, a new pick takes the place of the old; with room for more, a full list stays as it is. */
export function togglePick(picks: readonly string[], id: string, limit = Infinity): readonly string[] {
  if (picks.includes(id)) return picks.filter((pick) => pick !== id)
  if (limit === 1) return [id]
  return picks.length < limit ? [...picks, id] : picks
}
