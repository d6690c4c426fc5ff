import { addDays } from 'date-fns'
import type { SampleRow, SampleRows } from './fillStore.ts'

type GoalTables = Required<Pick<SampleRows, 'goals' | 'goal_phases' | 'goal_steps' | 'goal_activity'>>
type Milestone = readonly [
  title: string,
  dueIn: number | null,
  steps: readonly (readonly [title: string, done: 0 | 1, extra?: SampleRow])[],
  extra?: SampleRow,
]

const reached = (note: string | null = null): SampleRow => ({
  status: 'completed',
  completion_comment: note,
})

/** The goals beside the booklet: on their way, waiting, done, quiet, and one with more words than room. */
export function believableGoals(now: Date): GoalTables {
  const at = (day: number, hour = 12) => {
    const date = addDays(now, day)
    date.setHours(hour, 0, 0, 0)
    return date.toISOString()
  }
  const tables = {
    goals: [] as SampleRow[],
    goal_phases: [] as SampleRow[],
    goal_steps: [] as SampleRow[],
    goal_activity: [] as SampleRow[],
  }

  const add = (id: string, fields: SampleRow, age: number, milestones: readonly Milestone[] = []) => {
    tables.goals.push({
      id,
      status: 'active',
      created_at: at(-age),
      start_date: at(-age),
      updated_at: at(-age),
      ...fields,
    })
    const log = (type: string, title: string, day: number, more: object = {}) =>
      tables.goal_activity.push({
        goal_id: id,
        type,
        payload: JSON.stringify({ title, ...more }),
        created_at: at(day, 9),
      })
    log('goal_created', String(fields.title), -age)
    milestones.forEach(([title, dueIn, steps, extra], index) => {
      const phase = `${id}-${index}`
      tables.goal_phases.push({
        id: phase,
        goal_id: id,
        title,
        deadline: dueIn === null ? null : at(dueIn),
        status: 'pending',
        order_index: index,
        created_at: at(-age),
        ...extra,
      })
      steps.forEach(([step, done, more], place) => {
        tables.goal_steps.push({
          goal_id: id,
          phase_id: phase,
          title: step,
          done,
          done_at: done ? at(-2 - place) : null,
          order_index: place,
          created_at: at(-age),
          ...more,
        })
        if (done) log('step_done', step, -2 - place)
      })
      if (extra?.status === 'completed')
        log('milestone_done', title, -6 + index, { note: extra.completion_comment })
    })
  }

  add(
    'goal-run',
    {
      title: 'Run the harbour 10K',
      emoji: '🏃',
      color: 'teal',
      category: 'Health',
      why: 'So I can keep up with Jonas, and because mornings by the water make the whole day lighter.',
      deadline: at(46),
    },
    34,
    [
      [
        'Run 3 km without a pause',
        -12,
        [
          ['Buy proper shoes', 1],
          ['Three short runs in one week', 1],
        ],
        reached('Slower than I thought was allowed. That was the trick.'),
      ],
      [
        'A calm 5 km',
        9,
        [
          ['Run along the canal with Mira', 1, { estimate_minutes: 45 }],
          ['4 km on Thursday', 0, { estimate_minutes: 40, due_at: at(1, 17) }],
          ['5 km on Sunday, slowly', 0, { estimate_minutes: 50 }],
          ['Sign up for the race', 0, { estimate_minutes: 10 }],
        ],
      ],
      ['8 km, twice', 30, [['Plan a route round the lake', 0]]],
      ['Race day', 46, []],
    ],
  )
  add(
    'goal-etude',
    {
      title: 'Play the étude from beginning to end',
      emoji: '🎸',
      color: 'violet',
      category: 'Music',
      why: 'Because it has waited eleven years.',
    },
    60,
    [
      ['First page', null, [['Bars 1 to 16, hands apart', 1]], reached()],
      ['Second page', null, [['Learn the jump in bar 31', 1]], reached()],
      ['At half speed', null, [['Ten quiet minutes with the metronome', 0, { estimate_minutes: 10 }]]],
    ],
  )
  add(
    'goal-italian',
    {
      title: 'Hold a whole conversation in Italian with my neighbour, including the part about the boiler',
      emoji: '📚',
      color: 'amber',
      category: 'Learning',
      deadline: at(-3),
      description: 'Twenty minutes most evenings.',
    },
    90,
  )
  add(
    'goal-boat',
    { title: 'Restore the wooden boat', emoji: '🛠️', color: 'blue', category: 'Home', status: 'someday' },
    120,
    [['Find a shed', null, []]],
  )
  add(
    'goal-kitchen',
    {
      title: 'Paint the kitchen',
      emoji: '🏠',
      color: 'green',
      category: 'Home',
      status: 'achieved',
      achieved_at: at(-20),
    },
    80,
    [['Choose the green', null, [['Bring home five samples', 1]], reached()]],
  )
  return tables
}

const count = (length: number) => Array.from({ length }, (_, index) => index)
const colors = ['blue', 'teal', 'green', 'amber', 'coral', 'rose', 'violet', 'slate']
const emojis = ['🎯', '🚀', '📚', '💪', '🎨', '💻', '🌱', '🧠']

/** Half of them active; the rest waits or is done. */
export function manyGoals(now: Date, { goals = 80, milestones = 600, steps = 4000 } = {}): GoalTables {
  const at = (day: number) => addDays(now, day).toISOString()
  const status = (goal: number) => (['active', 'achieved', 'active', 'someday'] as const)[goal % 4]!
  const goalOf = (milestone: number) => milestone % goals
  return {
    goals: count(goals).map((index) => ({
      id: `goal-${index}`,
      title: `Goal ${index}: a plan for the year`,
      emoji: emojis[index % emojis.length]!,
      color: colors[index % colors.length]!,
      category: ['Work', 'Health', 'Home', 'Learning'][index % 4]!,
      why: 'Because it matters.',
      status: status(index),
      achieved_at: status(index) === 'achieved' ? at(-index) : null,
      deadline: index % 3 === 0 ? null : at(20 + index * 3),
      start_date: at(-100 - index),
      created_at: at(-100 - index),
      updated_at: at(-(index % 20)),
    })),
    goal_phases: count(milestones).map((index) => ({
      id: `phase-${index}`,
      goal_id: `goal-${goalOf(index)}`,
      title: `Milestone ${index}`,
      status: Math.floor(index / goals) < 3 || status(goalOf(index)) === 'achieved' ? 'completed' : 'pending',
      deadline: at(index % 200),
      order_index: Math.floor(index / goals),
      created_at: at(-100),
    })),
    goal_steps: count(steps).map((index) => ({
      goal_id: `goal-${goalOf(index % milestones)}`,
      phase_id: `phase-${index % milestones}`,
      title: `Step ${index}`,
      done: Math.floor((index % milestones) / goals) < 3 ? 1 : 0,
      done_at: Math.floor((index % milestones) / goals) < 3 ? at(-(index % 60)) : null,
      estimate_minutes: (index % 4) * 15,
      order_index: Math.floor(index / milestones),
      created_at: at(-90),
    })),
    goal_activity: count(steps / 2).map((index) => ({
      goal_id: `goal-${index % goals}`,
      type: 'step_done',
      payload: JSON.stringify({ title: `Step ${index}` }),
      created_at: at(-(index % 90)),
    })),
  }
}
