import { addMinutes, startOfDay } from 'date-fns'
import { believableWeek } from './believableWeek.ts'
import type { SampleRow, SampleRows } from './fillStore.ts'

const words =
  'draft review call order plan paint print write sort send check book move clean learn fix'.split(' ')
const things =
  'the offer|a chapter|two prints|the boxes|the archive|a ticket|the shelf|the notes|the tax form'.split('|')
const colors = ['blue', 'teal', 'green', 'amber', 'coral', 'rose', 'violet', 'slate']

/** Years of use: 5,000 tasks and 2,000 events, 40 of them repeating, spread around the given moment. */
export function heavyUse(now: Date, { tasks = 5000, events = 2000, repeating = 40 } = {}): SampleRows {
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
  return {
    ...week,
    tasks: [...week.tasks!, ...manyTasks],
    events: [...week.events!, ...manyEvents],
  }
}
