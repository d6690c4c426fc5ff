/** The cards of the Today page in their first order. */
export const dashboardSections = [
  { id: 'tasks', label: "Today's three" },
  { id: 'habits', label: 'Habits due today' },
  { id: 'dailyProgress', label: 'Focus progress' },
  { id: 'goals', label: 'Goal next steps' },
  { id: 'dailyArticle', label: 'Wellness' },
  { id: 'notes', label: 'Quick capture and notes' },
] as const

export type DashboardSection = (typeof dashboardSections)[number]
export type SectionId = DashboardSection['id']

/** Every section once: the saved ones as saved, then the rest. */
export function normalizeSectionOrder(saved: unknown): readonly SectionId[] {
  const known = dashboardSections.map(({ id }) => id)
  const wanted: readonly unknown[] = Array.isArray(saved) ? saved : []
  return [...new Set([...wanted.filter((id): id is SectionId => known.includes(id as SectionId)), ...known])]
}

/** The section and its neighbour change places; at the end of the list nothing moves. */
export function moveSection<Id extends string>(order: readonly Id[], id: Id, step: -1 | 1): readonly Id[] {
  const from = order.indexOf(id)
  const neighbour = order[from + step]
  if (from < 0 || neighbour === undefined) return [...order]
  return order.with(from, neighbour).with(from + step, id)
}
