import { formChanges } from '@/store/formChanges.ts'
import { dayAtNoon, deadlineDayText } from './goalDays.ts'

const days = ['deadline', 'start_date']

/** What was changed in a form since it was opened on a row. Older dates stand at other hours of the same day. */
export const changedFields = <Fields extends Readonly<Record<string, string | null>>>(
  opened: Readonly<Record<keyof Fields, string | null>>,
  fields: Fields,
) =>
  formChanges(
    Object.fromEntries(
      Object.entries(opened).map(([name, value]) => [
        name,
        days.includes(name) ? dayAtNoon(deadlineDayText(value)) : value,
      ]),
    ) as typeof opened,
    fields,
  )
