/*
 * Builds sample rows for many tables around one given moment and returns them keyed by table.
 * Short tuples and partial rows are widened with defaults, and their own fields are spread last so
 * that they win. Dates are counted in days from that moment, and the same helper is handed to the
 * other sample makers so that their rows line up with these. Gaps and variety in the habit history
 * come from arithmetic on positions, not from chance.
 */
import { addDays, format, startOfWeek } from 'date-fns'
import { believableGoals } from './goalRows.ts'
import { greeted, stateRow, type SampleRow, type SampleRows } from './fillStore.ts'
import { sampleDiary } from './diaryRows.ts'
import { sampleGarden } from './gardenRows.ts'
import { sampleNotes } from './noteRows.ts'
import { sampleRoom } from './roomRows.ts'

/**
 * The week of somebody who runs a small studio: enough of everything to judge a screen by, around the given moment.
 */
export function believableWeek(now: Date): SampleRows {
  // Turns a day offset and a local clock time into an ISO string in UTC. With now on 10 March,
  // at(-1, '17:00') is 17:00 local time on 9 March. addDays returns a new date, so setHours leaves
  // the caller's now alone.
  const at = (day: number, clock: string) => {
    const date = addDays(now, day)
    const [hours = 0, minutes = 0] = clock.split(':').map(Number)
    date.setHours(hours, minutes, 0, 0)
    return date.toISOString()
  }
  // The day in local time. Cutting it from an ISO string could give the neighbouring day near
  // midnight.
  const dayKey = (day: number) => format(addDays(now, day), 'yyyy-MM-dd')
  const monday = Math.round((startOfWeek(now, { weekStartsOn: 1 }).getTime() - now.getTime()) / 86_400_000)

  type TaskLine = readonly [title: string, category: string, extra?: SampleRow]
  const today = { focus_date: dayKey(0) }
  // The lines differ on purpose in what they carry: a due time already past, one still to come, a
  // planned start without a due time, or no extra at all.
  const taskLines: readonly TaskLine[] = [
    [
      'Send the offer to Café Nordlys',
      'Work',
      { ...today, due_at: at(0, '16:00'), priority: 2, estimated_minutes: 45 },
    ],
    [
      'Sketch three covers for the winter booklet',
      'Studio',
      { ...today, id: 'covers', estimated_minutes: 90, priority: 1 },
    ],
    [
      'Call the dentist about Thursday',
      'Personal',
      { ...today, estimated_minutes: 10, due_at: at(0, '11:15') },
    ],
    ['Book the ferry for the summer house', 'Personal', { due_at: at(2, '12:00'), estimated_minutes: 20 }],
    ['Review the contract with Ines', 'Work', { due_at: at(1, '11:00'), priority: 2, estimated_minutes: 60 }],
    ['Invoice for November', 'Work', { due_at: at(-1, '17:00'), priority: 2, estimated_minutes: 15 }],
    [
      'Write the project summary',
      'Work',
      { estimated_minutes: 60, planned_start: at(1, '14:00'), planned_minutes: 60 },
    ],
    [
      'Order paper samples, the heavier cotton stock as well as the recycled one',
      'Studio',
      { due_at: at(3, '10:00') },
    ],
    [
      'Photograph the new prints',
      'Studio',
      { estimated_minutes: 120, planned_start: at(2, '09:30'), planned_minutes: 120 },
    ],
    ['Back up the archive disk', 'Studio', { priority: 0 }],
    ['Learn the second part of the étude', 'Music', { estimated_minutes: 30 }],
    ['Restring the old guitar', 'Music'],
    ['Birthday present for Jonas', 'Personal', { due_at: at(6, '18:00'), priority: 1 }],
    ['Renew the library card', 'Personal'],
    [
      'Plan the January workshop',
      'Work',
      { due_at: at(9, '17:00'), estimated_minutes: 90, status: 'progress' },
    ],
  ]
  // Because extra comes last, the workshop's 'progress' replaces 'pending'. The index spreads the
  // creation times: index 10 gives 9:20 and index 14 gives 13:24, six days back.
  const tasks = taskLines.map(([title, category, extra], index) => ({
    title,
    category,
    status: 'pending',
    created_at: at(-6, `${8 + (index % 9)}:${10 + index}`),
    ...extra,
  }))

  const done = [
    ['Answer the printer', 'Work', 0],
    ['Water the studio plants', 'Studio', 0],
    ['Pay the rent', 'Personal', -1],
    ['Edit the newsletter', 'Work', -1],
    ['Scales, twenty minutes', 'Music', -2],
    ['Sort the receipts', 'Work', -3],
  ] as const
  // Every second entry counts as focus, starting with the second. The hour follows the index, from
  // 9:20 for the first to 14:20 for the last.
  const task_completions = done.map(([title, category, day], index) => ({
    title,
    category,
    priority: 0,
    estimated_minutes: 30,
    was_focus: index % 2,
    completed_at: at(day, `${9 + index}:20`),
  }))

  type EventLine = readonly [
    title: string,
    day: number,
    from: string,
    to: string,
    color: string,
    extra?: SampleRow,
  ]
  // Today's lunch lasts until 13:30 and the printer proof starts at 13:00, so the day includes an
  // overlap.
  const eventLines: readonly EventLine[] = [
    ['Standup', monday, '09:00', '09:15', 'violet', { repeat: 'weekdays' }],
    ['Studio walk-through', 0, '10:00', '11:30', 'teal', { place: 'Hall 3' }],
    ['Lunch with Mira', 0, '12:30', '13:30', 'coral', { place: 'Harbour kitchen' }],
    ['Printer proof', 0, '13:00', '14:00', 'amber'],
    ['Choir', monday + 2, '19:00', '21:00', 'rose', { repeat: 'weekly' }],
    ['Client call: Nordlys', 1, '10:30', '11:15', 'blue'],
    ['Swimming', monday + 3, '07:15', '08:00', 'green', { repeat: 'weekly' }],
    ['Exhibition opening', 2, '17:00', '20:00', 'violet', { place: 'Kunsthal' }],
    ['Train to Aarhus', 3, '08:05', '11:10', 'slate'],
    ['Planning with Ines', -1, '14:00', '15:30', 'blue'],
    ['Flea market', monday + 5, '11:00', '13:00', 'amber'],
  ]
  // Both ends use the same day, so a line cannot run past midnight.
  const events: SampleRow[] = eventLines.map(([title, day, from, to, color, extra]) => ({
    title,
    start_at: at(day, from),
    end_at: at(day, to),
    all_day: 0,
    color,
    created_at: at(-10, '09:00'),
    ...extra,
  }))
  // Added apart from the lines because it spans several days, from one midnight to another two
  // days later.
  events.push({
    title: 'Jonas visits',
    start_at: at(2, '00:00'),
    end_at: at(4, '00:00'),
    all_day: 1,
    color: 'green',
    created_at: at(-10, '09:00'),
  })

  const habitLines: readonly SampleRow[] = [
    {
      id: 'habit-walk',
      title: 'Walk before breakfast',
      tiny_version: 'Put on my shoes and step outside',
      identity: 'moves every day',
      cue: 'wake up',
      emoji: '🚶',
      color: 'green',
      time_of_day: 'morning',
      goal_id: 'goal-run',
    },
    {
      id: 'habit-swim',
      title: 'Swim',
      tiny_version: 'Pack my swimming bag',
      full_version: 'Swim for 30 minutes',
      emoji: '💪',
      color: 'blue',
      schedule_type: 'weekly',
      weekly_target: 3,
      time_of_day: 'morning',
    },
    {
      id: 'habit-scales',
      title: 'Play scales',
      tiny_version: 'Play one scale',
      cue: 'finish lunch',
      emoji: '🎵',
      color: 'amber',
      time_of_day: 'afternoon',
    },
    {
      id: 'habit-read',
      title: 'Read ten pages',
      tiny_version: 'Read 1 page',
      full_version: 'Read a whole chapter',
      identity: 'reads every day',
      cue: 'get into bed',
      emoji: '📖',
      color: 'violet',
      time_of_day: 'evening',
    },
    {
      id: 'habit-plants',
      title: 'Water the plants',
      emoji: '🌱',
      color: 'teal',
      schedule_type: 'weekdays',
      schedule_days: '0',
    },
    {
      id: 'habit-guitar',
      title: 'Learn one song by heart',
      emoji: '🎸',
      color: 'rose',
      status: 'paused',
      paused_at: at(-6, '08:00'),
    },
  ]
  // Created 150 days back at 08:00, half an hour before the oldest log below, so no log precedes
  // its habit.
  const habits: readonly SampleRow[] = habitLines.map((habit) => ({
    cue_type: 'after',
    schedule_type: 'daily',
    status: 'active',
    created_at: at(-150, '08:00'),
    ...habit,
  }))
  // 7 and 11 share no factor, so each habit misses one day in every eleven, and the habit's
  // position shifts which. The first misses 8, 19 and 30 days back, the second 6, 17 and 28.
  // Reordering the habits moves their gaps.
  const isMissed = (back: number, habit: number) => (back * 7 + habit * 3) % 11 === 1
  // Days count back from yesterday (1) to 150. After the missed days are dropped, swimming keeps
  // 1, 4, 7 and so on, and the plants keep Sundays, to match their schedule_days of '0'. The test
  // for 'skip' comes first: 56 days back fits both 'skip' and 'more' and becomes 'skip'.
  const habit_logs = habits.flatMap(({ id }, index) =>
    Array.from({ length: 150 }, (_, back) => back + 1)
      .filter((back) => !isMissed(back, index))
      .filter((back) => id !== 'habit-swim' || back % 3 === 1)
      .filter((back) => id !== 'habit-plants' || addDays(now, -back).getDay() === 0)
      .map((back) => ({
        habit_id: id!,
        kind: back % 17 === 5 ? 'skip' : back % 6 === 2 ? 'more' : 'done',
        day: dayKey(-back),
        completed_at: at(-back, '08:30'),
      })),
  )
  // The range above leaves today out, so the walk is the one habit already logged today.
  habit_logs.push({ habit_id: 'habit-walk', kind: 'done', day: dayKey(0), completed_at: at(0, '07:40') })

  // The goal, its phase and its steps share this id, which ties them together.
  const goal = 'goal-booklet'
  const goals = believableGoals(now)
  // The goal rows are spread before goals, goal_phases and goal_steps are set, since later keys
  // win; spread afterwards, they would drop the booklet's rows. The focus sessions agree with
  // focus_history: two of 25 minutes today make its 50, and one each 1, 2 and 4 days back makes
  // its 25. Change both together.
  return {
    tasks,
    task_completions,
    events,
    rest_blocks: [
      {
        start_at: at(0, '15:00'),
        end_at: at(0, '15:30'),
        all_day: 0,
        label: 'Quiet half hour',
        created_at: at(-3, '09:00'),
      },
    ],
    habits,
    habit_logs,
    ...sampleNotes(at),
    ...sampleDiary(at),
    ...goals,
    goals: [
      ...goals.goals,
      {
        id: goal,
        title: 'Publish the winter booklet',
        emoji: '📚',
        color: 'coral',
        status: 'active',
        deadline: at(30, '17:00'),
        created_at: at(-20, '09:00'),
      },
    ],
    goal_phases: [
      ...goals.goal_phases,
      {
        id: 'phase-draft',
        goal_id: goal,
        title: 'First full draft',
        deadline: at(5, '17:00'),
        status: 'active',
        order_index: 0,
      },
    ],
    goal_steps: [
      ...goals.goal_steps,
      ...[
        {
          goal_id: goal,
          phase_id: 'phase-draft',
          title: 'Choose twelve photographs',
          due_at: at(1, '17:00'),
          estimate_minutes: 60,
          order_index: 0,
        },
        {
          goal_id: goal,
          phase_id: 'phase-draft',
          title: 'Write the foreword',
          due_at: null,
          estimate_minutes: 90,
          order_index: 1,
        },
      ].map((step) => ({ done: 0, created_at: at(-8, '09:00'), ...step })),
    ],
    pomodoro_sessions: [0, 0, -1, -2, -4].map((day, index) => ({
      id: `session-${index}`,
      start_at: at(day, `${8 + index}:00`),
      end_at: at(day, `${8 + index}:25`),
      duration_minutes: 25,
      interrupted: 0,
      type: 'focus',
    })),
    article_state: [3, 9].map((article_id) => ({ article_id, bookmarked: 1 })),
    room_items: sampleRoom(at),
    ...sampleGarden(at),
    reward_meta: [
      { key: 'room_started', value: JSON.stringify(at(-90, '09:00')) },
      { key: 'garden_started', value: JSON.stringify(at(-40, '09:00')) },
      // What was done since then has earned coins.
      { key: 'started_at', value: JSON.stringify(at(-30, '08:00')) },
    ],
    app_meta: [
      stateRow('habits_intro_seen', true),
      greeted(now),
      stateRow('user-profile', {
        name: 'Mathilde',
        bio: 'Prints, paper and the occasional song',
        color: 'coral',
      }),
      stateRow(
        'focus_history',
        [0, -1, -2, -4].map((day) => ({ date: dayKey(day), minutes: day === 0 ? 50 : 25 })),
      ),
      stateRow('task_categories_v2', [
        { name: 'Work', icon: 'lucide:Briefcase', hue: 210 },
        { name: 'Studio', icon: 'lucide:Palette', hue: 28 },
        { name: 'Personal', icon: 'lucide:User', hue: 150 },
        { name: 'Music', icon: 'lucide:Music', hue: 285 },
      ]),
    ],
  }
}
