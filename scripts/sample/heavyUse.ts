import { addDays, addMinutes, format, startOfDay } from 'date-fns'
import { believableWeek } from './believableWeek.ts'
import { hhmmToMinutes } from '../../src/dates/dates.ts'
import { manyDiaryEntries } from './diaryRows.ts'
import { sampleGarden } from './gardenRows.ts'
import { manyGoals } from './goalRows.ts'
import type { SampleRow, SampleRows } from './fillStore.ts'

const words =
  'draft review call order plan paint print write sort send check book move clean learn fix'.split(' ')
const things =
  'the offer|a chapter|two prints|the boxes|the archive|a ticket|the shelf|the notes|the tax form'.split('|')
const colors = ['blue', 'teal', 'green', 'amber', 'coral', 'rose', 'violet', 'slate']

/** Years of use: 5,000 tasks, 5,000 notes, 80 goals and 2,000 events, 40 of them repeating, spread around the given moment, and their history. */
export function heavyUse(
  now: Date,
  {
    tasks = 5000,
    events = 2000,
    repeating = 40,
    completions = 8000,
    sessions = 4000,
    habits = 60,
    notes = 5000,
    diaryEntries = 2500,
    habitDays = 1095,
  } = {},
): SampleRows {
  const week = believableWeek(now)
  const midnight = startOfDay(now)
  const minute = (days: number, minutes: number) => addMinutes(midnight, days * 1440 + minutes).toISOString()
  const categories = ['Work', 'Studio', 'Personal', 'Music']

  const manyTasks: SampleRow[] = Array.from({ length: tasks }, (_, index) => ({
    title: `${words[index % words.length]} ${things[(index * 7) % things.length]} ${index}`,
    category: categories[index % categories.length]!,
    status: index % 25 === 0 ? 'progress' : 'pending',
    priority: index % 3,
    created_at: minute(-(index % 700), 500 + (index % 400)),
    updated_at: minute(-(index % 700), 900),
    due_at: index % 4 === 0 ? minute((index % 60) - 10, 1020) : null,
  }))
  const rules = ['daily', 'weekdays', 'weekly', 'monthly']
  const manyEvents: SampleRow[] = Array.from({ length: events }, (_, index) => {
    const day = (index % 400) - 200
    const start = 480 + ((index * 37) % 600)
    return {
      title: `${words[index % words.length]} ${things[index % things.length]}`,
      start_at: minute(day, start),
      end_at: minute(day, start + 30 + (index % 4) * 15),
      all_day: 0,
      color: colors[index % colors.length]!,
      repeat: index < repeating ? rules[index % rules.length]! : null,
      created_at: minute(-300, 600),
    }
  })
  const manyCompletions: SampleRow[] = Array.from({ length: completions }, (_, index) => ({
    title: `${words[index % words.length]} ${things[index % things.length]}`,
    category: categories[index % categories.length]!,
    priority: index % 3,
    estimated_minutes: 30,
    was_focus: index % 2,
    completed_at: minute(-(index % 900) - 1, 540 + (index % 480)),
  }))
  const manySessions: SampleRow[] = Array.from({ length: sessions }, (_, index) => ({
    start_at: minute(-(index % 900) - 1, 540 + (index % 480)),
    end_at: minute(-(index % 900) - 1, 565 + (index % 480)),
    duration_minutes: 25,
    type: 'focus',
    interrupted: 0,
  }))
  const times = ['morning', 'afternoon', 'evening', 'anytime']
  const manyHabits: SampleRow[] = Array.from({ length: habits }, (_, index) => ({
    id: `habit-${index}`,
    title: `${words[index % words.length]} ${things[(index * 5) % things.length]}`,
    color: colors[index % colors.length]!,
    time_of_day: times[index % times.length]!,
    schedule_type: index % 5 === 0 ? 'weekly' : 'daily',
    weekly_target: 3,
    status: 'active',
    created_at: minute(-habitDays, 500),
  }))
  const manyLogs: SampleRow[] = manyHabits.flatMap(({ id = null }, habit) =>
    Array.from({ length: habitDays }, (_, back) => back + 1)
      .filter((back) => (back * 7 + habit) % 6 !== 0)
      .map((back) => ({
        habit_id: id,
        kind: back % 9 === 0 ? 'more' : 'done',
        day: format(addDays(midnight, -back), 'yyyy-MM-dd'),
        completed_at: minute(-back, 510),
      })),
  )
  const manyNotes: SampleRow[] = Array.from({ length: notes }, (_, index) => {
    const text = Array.from({ length: 80 }, (__, word) => things[(index + word * 7) % things.length]).join(
      ' ',
    )
    return {
      title: `${words[index % words.length]} ${things[(index * 5) % things.length]} ${index}`,
      content: `<p>${text}</p>`,
      plain_text: text,
      created_at: minute(-(index % 900) - 1, 600),
      updated_at: minute(-(index % 900) - 1, 600 + (index % 400)),
    }
  })
  return {
    ...week,
    ...manyGoals(now),
    ...sampleGarden((day, clock) => minute(day, hhmmToMinutes(clock)), true),
    reward_meta: [{ key: 'started_at', value: JSON.stringify(minute(-60, 480)) }],
    tasks: [...week.tasks!, ...manyTasks],
    events: [...week.events!, ...manyEvents],
    task_completions: [...week.task_completions!, ...manyCompletions],
    pomodoro_sessions: [...week.pomodoro_sessions!, ...manySessions],
    notes: [...week.notes!, ...manyNotes],
    diary_entries: manyDiaryEntries((day, clock) => minute(day, hhmmToMinutes(clock)), diaryEntries),
    habits: [...week.habits!, ...manyHabits],
    habit_logs: [...week.habit_logs!, ...manyLogs],
  }
}
