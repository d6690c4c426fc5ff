/** Snapping step of the calendar and grid of the free-slot search. */
export const slotMinutes = 15
/** Planned length of a task that says nothing of its own. */
export const defaultPlanMinutes = 30

/** The empty id stands for no repetition and is stored as null. */
export const repeatOptions = [
  { id: '', label: 'Does not repeat' },
  { id: 'daily', label: 'Every day' },
  { id: 'weekdays', label: 'Every weekday (Mon–Fri)' },
  { id: 'weekly', label: 'Every week' },
  { id: 'monthly', label: 'Every month' },
  { id: 'yearly', label: 'Every year' },
] as const
export type Repeat = Exclude<(typeof repeatOptions)[number]['id'], ''>
