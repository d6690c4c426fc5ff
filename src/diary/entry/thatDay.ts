import { addDays } from 'date-fns'
import { calendarService } from '@/calendar/calendarService.ts'
import { expandOccurrences } from '@/calendar/days/recurrence.ts'
import { countLabel, dayOfKey, formatMinutes } from '@/dates/dates.ts'
import type { DayContext } from '../dayActivityService.ts'
import { diaryService } from '../diaryService.ts'

export type ThatDay = DayContext & { readonly events: readonly string[] }

export async function loadThatDay(day: string): Promise<ThatDay> {
  const start = dayOfKey(day) ?? new Date()
  const [context, events] = await Promise.all([diaryService.getDayContext(day), calendarService.getEvents()])
  return {
    ...context,
    events: expandOccurrences(events, start, addDays(start, 1)).map(({ title }) => title),
  }
}

type Line = { readonly label: string; readonly detail: string }

/** What the panel lists. */
export function linesOf({ tasks, focusMinutes, sessions, habits, steps, events }: ThatDay): readonly Line[] {
  const titled = (titles: readonly string[], word: string, shown = titles) =>
    titles.length > 0 ? [{ label: countLabel(titles.length, word), detail: shown.join(' · ') }] : []
  return [
    ...titled(tasks, 'task', tasks.slice(0, 3)).map((line) => ({ ...line, label: `${line.label} done` })),
    ...(focusMinutes > 0
      ? [{ label: `${formatMinutes(focusMinutes)} focused`, detail: countLabel(sessions, 'session') }]
      : []),
    ...titled(habits, 'habit'),
    ...titled(steps, 'goal step'),
    ...(events.length > 0 ? [{ label: 'Events', detail: events.join(' · ') }] : []),
  ]
}

/** One line for the entry itself. */
export function summaryOf({ tasks, focusMinutes, habits, steps, events }: ThatDay): string {
  const named = (name: string, titles: readonly string[]) =>
    titles.length > 0 && `${name}: ${titles.join(', ')}`
  return [
    tasks.length > 0 && `${countLabel(tasks.length, 'task')} done (${tasks.slice(0, 4).join(', ')})`,
    focusMinutes > 0 && `${formatMinutes(focusMinutes)} focused`,
    named('habits', habits),
    named('goal steps', steps),
    named('events', events),
  ]
    .filter(Boolean)
    .join(' · ')
}

/** Only what would read as markup is replaced. */
export const summaryParagraph = (day: ThatDay): string =>
  `<p><em>That day: ${summaryOf(day).replaceAll('&', '&amp;').replaceAll('<', '&lt;')}</em></p>`
