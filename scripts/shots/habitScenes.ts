/*
 * Pictures the list of habits, one habit's page and the dialog for a new habit. Each dialog scene
 * opens it anew and walks to its own step.
 */
import { click, clickText, inOrder, press, type, type Scene, type Step } from './scene.ts'

const habits = { data: 'week', route: 'habits', storage: { habits_intro_seen: true } } as const
/**
 * Without further steps it only opens the dialog.
 */
const newHabit = (...steps: readonly Step[]) => inOrder(click('New habit'), ...steps)
/**
 * Choosing this idea leads straight to the cue, so 'habit-name' has to go back through the
 * dialog's list of steps.
 */
const library = clickText('Take 3 slow breaths')
/**
 * Counted from the cue: one click reaches the schedule, two the review.
 */
const next = click('Next')

export const habitScenes: readonly Scene[] = [
  { ...habits, name: 'habits' },
  { ...habits, name: 'habits-small', size: [1000, 700] },
  // Before another scene has told the store that this user has seen the ideas.
  { ...habits, name: 'habits-first-visit', data: 'empty', storage: {} },
  { ...habits, name: 'habits-empty', data: 'empty' },
  { ...habits, name: 'habits-many', data: 'heavy' },
  { ...habits, name: 'habit', route: 'habits/habit-read' },
  { ...habits, name: 'habit-new', steps: newHabit() },
  { ...habits, name: 'habit-identity', steps: newHabit(clickText('Build a good habit')) },
  { ...habits, name: 'habit-name', steps: newHabit(library, clickText('Habit', '[role=dialog] ol')) },
  { ...habits, name: 'habit-cue', steps: newHabit(library) },
  { ...habits, name: 'habit-schedule', steps: newHabit(library, next, clickText('Specific days')) },
  { ...habits, name: 'habit-review', steps: newHabit(library, next, next) },
  { ...habits, name: 'habit-urge', steps: newHabit(clickText('Break a bad habit')) },
  {
    ...habits,
    name: 'habit-replacement',
    steps: newHabit(clickText('Break a bad habit'), type('scroll in bed'), press('Enter')),
  },
]
