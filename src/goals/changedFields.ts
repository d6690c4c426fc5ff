import { deadlineDayText } from './goalDays.ts'

/** Older dates stand at other hours of the same day. */
const asShown = (name: string, value: string | null | undefined): string =>
  name === 'deadline' || name === 'start_date' ? deadlineDayText(value) : (value ?? '')

/**
 * What was changed in a form since it was opened on a row. Only that is saved: a partner or another PC may have changed
 * the rest meanwhile.
 */
export const changedFields = <Fields extends Readonly<Record<string, string | null>>>(
  opened: Readonly<Record<keyof Fields, string | null>>,
  fields: Fields,
) =>
  Object.fromEntries(
    Object.entries(fields).filter(([name, value]) => asShown(name, value) !== asShown(name, opened[name])),
  ) as Partial<Fields>
