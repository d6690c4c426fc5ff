import { addDays, startOfDay } from 'date-fns'
import { expect, test } from 'vitest'
import { openStore, testFolder } from '../../../app/database/testStore.ts'
import { pageStart } from '../../../app/database/pageStart.ts'
import { fillStore, type SampleRow } from '../../../scripts/sample/fillStore.ts'
import { heavyUse } from '../../../scripts/sample/heavyUse.ts'
import { describeInZones } from '../../../tests/timeZones.ts'
import type { CalendarEvent } from '@/calendar/calendarService.ts'
import { dayAfter, livedDay } from '@/dates/livedDay.ts'
import { expandOccurrences } from '@/calendar/days/recurrence.ts'
import { isTaskDone, type Task, type TaskCompletion } from '@/tasks/task.ts'
import { todayFocusCounts } from '@/tasks/taskStats.ts'
import { dayToClose } from './dayToClose.ts'
import { tasksInDay } from './tasksInDay.ts'

type Rows = {
  tasks: readonly Task[]
  completions: readonly TaskCompletion[]
  events: readonly CalendarEvent[]
}

/** What the first sentence of the day and its line of hours are made of. */
function factsOf({ tasks, completions, events }: Rows, now: Date) {
  const midnight = startOfDay(now)
  const open = tasks.filter((task) => !isTaskDone(task))
  const toClose = dayToClose({ tasks, completions }, now)
  const focus = todayFocusCounts({ tasks, completions, now })
  return {
    focus,
    hasOpen: open.length > 0,
    toClose: toClose.open,
    done: toClose.done.length,
    tomorrow: open.filter((task) => task.focus_date === dayAfter(livedDay(now))).length,
    ...tasksInDay({ open, focusOpen: focus.open, midnight }),
    occurrences: expandOccurrences(events, midnight, addDays(midnight, 1)),
  }
}

describeInZones(['UTC', 'America/New_York', 'Pacific/Auckland'], () => {
  test.each([
    [0, 5],
    [12, 0],
    [23, 55],
  ])(
    'the rows that come with the page tell the same of the day as all of them, at %i:%i',
    async (...time) => {
      const now = new Date(2026, 0, 15, ...time)
      const at = (days: number, hour: number) => new Date(2026, 0, 15 + days, hour).toISOString()
      const tasks: SampleRow[] = [-1, 0, 1].flatMap((days) =>
        [0, 12, 23].flatMap((hour): SampleRow[] => [
          { title: 'Planned', status: 'pending', planned_start: at(days, hour), created_at: at(-9, hour) },
          { title: 'Due', status: 'progress', due_at: at(days, hour), created_at: at(-8, hour) },
        ]),
      )
      const events: SampleRow[] = [
        { title: 'Fair', start_at: at(-5, 9), end_at: at(3, 9), all_day: 0 },
        { title: 'Old series', start_at: at(-400, 9), end_at: at(-400, 10), repeat: 'daily' },
        { title: 'Late', start_at: at(0, 23), end_at: at(1, 1), all_day: 0 },
      ]
      const years = heavyUse(now, { notes: 1, diaryEntries: 1, habits: 1, habitDays: 1, sessions: 1 })
      const folder = testFolder()
      await fillStore(folder, {
        tasks: [...years.tasks!, ...tasks],
        task_completions: years.task_completions!,
        events: [...years.events!, ...events],
      })
      const store = await openStore(folder)
      const { day } = pageStart(store, now)
      const all = {
        tasks: store._all<Task>('SELECT * FROM tasks ORDER BY created_at DESC'),
        completions: store._all<TaskCompletion>('SELECT * FROM task_completions ORDER BY completed_at DESC'),
        events: store._all<CalendarEvent>('SELECT * FROM events ORDER BY start_at'),
      }
      const facts = factsOf(day as unknown as Rows, now)
      expect(facts).toEqual(factsOf(all, now))
      expect(facts.dueToday.length * facts.taskBlocks.length * facts.occurrences.length).toBeGreaterThan(0)
      expect(day!.tasks.length).toBeLessThan(all.tasks.length / 4)
    },
  )
})
