import type { AllTimeStats, BadgeStat } from '@/rewards/stats/momentumStats.ts'

export const badgeGroups = [
  'Focus',
  'Tasks',
  'Habits',
  'Goals',
  'Notes and Diary',
  'Wellness',
  'Consistency',
  'Explorer',
  'Seasonal',
] as const
export type BadgeGroup = (typeof badgeGroups)[number]

export const rarityTiers = {
  common: { label: 'Common', order: 0 },
  rare: { label: 'Rare', order: 1 },
  epic: { label: 'Epic', order: 2 },
  legendary: { label: 'Legendary', order: 3 },
} as const
export type BadgeRarity = keyof typeof rarityTiers

/** Earned for good once its statistic reaches the target. */
export type Badge = {
  readonly id: string
  readonly group: BadgeGroup
  readonly name: string
  readonly desc: string
  readonly rarity: BadgeRarity
  readonly stat: BadgeStat
  readonly target: number
}
export type BadgeProgress = {
  /** At most the target. */
  readonly value: number
  readonly target: number
  readonly done: boolean
  /** 0 to 1. */
  readonly ratio: number
}

type Ungrouped = Omit<Badge, 'group'>

const ofRarity =
  (rarity: BadgeRarity) =>
  (id: string, name: string, stat: BadgeStat, target: number, desc: string): Ungrouped => ({
    id,
    name,
    desc,
    rarity,
    stat,
    target,
  })
const common = ofRarity('common')
const rare = ofRarity('rare')
const epic = ofRarity('epic')
const legendary = ofRarity('legendary')

const inGroup = (group: BadgeGroup, entries: readonly Ungrouped[]): Badge[] =>
  entries.map((entry) => ({ ...entry, group }))

export const badges: readonly Badge[] = [
  ...inGroup('Focus', [
    common(
      'first-focus',
      'Into the Zone',
      'focusSessions',
      1,
      'Complete a focus session of 10 minutes or more.',
    ),
    common(
      'focus-sessions-10',
      'Ten Sittings',
      'focusSessions',
      10,
      'Complete 10 focus sessions of 10 minutes or more.',
    ),
    common(
      'full-pomodoro',
      'Full Pomodoro',
      'fullSessions',
      1,
      'Finish a 25-minute session without stopping early.',
    ),
    rare('deep-dive', 'Deep Dive', 'longestSession', 90, 'Stay in one focus session for 90 minutes.'),
    rare('long-day', 'Long Afternoon', 'bestDayFocus', 180, 'Focus for 3 hours in a single day.'),
    rare('focus-10h', 'Ten Quiet Hours', 'focusMinutes', 600, 'Focus for 10 hours in total.'),
    epic('focus-50h', 'Fifty Hours Deep', 'focusMinutes', 3000, 'Focus for 50 hours in total.'),
    legendary('focus-100h', 'The Hundred', 'focusMinutes', 6000, 'Focus for 100 hours in total.'),
  ]),
  ...inGroup('Tasks', [
    common('first-step', 'First Step', 'tasksDone', 1, 'Finish your first task.'),
    common('ten-tasks', 'Getting Things Done', 'tasksDone', 10, 'Finish 10 tasks.'),
    rare('hundred-tasks', 'Centurion', 'tasksDone', 100, 'Finish 100 tasks.'),
    epic('five-hundred-tasks', 'Unstoppable', 'tasksDone', 500, 'Finish 500 tasks.'),
    common('early-bird', 'Early Bird', 'earlyTasks', 1, 'Finish a task before 9 in the morning.'),
    common('planner', 'The Planner', 'planDays', 5, "Pick Today's Focus and finish from it on 5 days."),
    rare('big-day', 'Big Day', 'bestDayTasks', 8, 'Finish 8 tasks in a single day.'),
    common('time-blocker', 'Time Blocker', 'plannedTasks', 10, 'Plan 10 tasks onto your calendar.'),
  ]),
  ...inGroup('Habits', [
    common('first-habit', 'First Seed', 'habitCheckins', 1, 'Check in a habit for the first time.'),
    common('habit-7', 'One Good Week', 'bestHabitStreak', 7, 'Keep any habit going for 7 in a row.'),
    rare('habit-21', 'Taking Root', 'bestHabitStreak', 21, 'Keep any habit going for 21 in a row.'),
    common('habit-50', 'Fifty Check-ins', 'habitCheckins', 50, 'Check in your habits 50 times.'),
    rare(
      'perfect-day',
      'Perfect Day',
      'perfectDays',
      1,
      'Check in every habit due on a day (you need two or more).',
    ),
    epic(
      'habit-66',
      'Automatic',
      'bestHabitStreak',
      66,
      'Keep a habit going for 66 in a row: it runs itself now.',
    ),
  ]),
  ...inGroup('Goals', [
    common('first-goal', 'Aim Set', 'goalsCreated', 1, 'Set your first goal.'),
    common('step-taker', 'Step by Step', 'stepsDone', 10, 'Finish 10 goal steps.'),
    rare('step-day', 'Quick Climb', 'bestDaySteps', 3, 'Finish 3 goal steps in a single day.'),
    rare('steps-50', 'Staircase', 'stepsDone', 50, 'Finish 50 goal steps.'),
    rare('goal-achieved', 'Summit', 'goalsAchieved', 1, 'Achieve a goal.'),
    epic('goals-3', 'Trophy Shelf', 'goalsAchieved', 3, 'Achieve 3 goals.'),
  ]),
  ...inGroup('Notes and Diary', [
    common('first-note', 'First Note', 'notesCount', 1, 'Capture your first note.'),
    common('notes-25', 'A Stack of Thoughts', 'notesCount', 25, 'Keep 25 notes.'),
    rare('notes-100', 'Little Library', 'notesCount', 100, 'Keep 100 notes.'),
    common('sketcher', 'Doodler', 'sketches', 1, 'Draw a sketch inside a note.'),
    common('diary-first', 'Open Page', 'diaryDays', 1, 'Write your first diary entry.'),
    common('writer', 'Dear Diary', 'diaryDays', 7, 'Write in your diary on 7 days.'),
    rare('diary-30', 'Month of Pages', 'diaryDays', 30, 'Write in your diary on 30 days.'),
  ]),
  ...inGroup('Wellness', [
    common('first-breath', 'First Breath', 'wellnessCount', 1, 'Do your first wellness practice.'),
    common('caretaker', 'Kind to Yourself', 'wellnessCount', 10, 'Do 10 wellness practices.'),
    rare('practice-kinds', 'Toolkit', 'wellnessKinds', 5, 'Try 5 different practices.'),
    rare('calm-minutes', 'An Hour of Calm', 'wellnessMinutes', 60, 'Spend 60 minutes in wellness practices.'),
    epic('practice-50', 'Warm Heart', 'wellnessCount', 50, 'Do 50 wellness practices.'),
  ]),
  ...inGroup('Consistency', [
    rare('show-7', 'Showing Up', 'bestShowUpStreak', 7, 'Show up 7 days in a row.'),
    common('closer', 'Clean Close', 'closedDays', 5, 'Close your day 5 times.'),
    common('active-30', 'Thirty Days In', 'activeDayCount', 30, 'Show up on 30 days, in any order.'),
    rare('full-week', 'Full Week', 'fullWeeks', 1, 'Show up on all 7 days of one week.'),
    rare('comeback', 'Welcome Back', 'comebacks', 1, 'Come back after a break. Starting again is a skill.'),
    epic('show-30', 'A Month of Momentum', 'bestShowUpStreak', 30, 'Show up 30 days in a row.'),
    legendary('show-100', 'Hundred Days', 'bestShowUpStreak', 100, 'Show up 100 days in a row.'),
  ]),
  ...inGroup('Explorer', [
    common('explorer-3', 'Curious', 'sectionsTried', 3, 'Try 3 sections of the app.'),
    common('green-thumb', 'Green Thumb', 'plantsPlanted', 1, 'Plant a seed in your garden.'),
    rare('explorer-6', 'Wayfinder', 'sectionsTried', 6, 'Try 6 sections of the app.'),
    epic(
      'explorer-all',
      'Whole World',
      'sectionsTried',
      9,
      'Try all 9 sections: tasks, focus, habits, goals, notes, diary, wellness, calendar and your cozy places.',
    ),
  ]),
  ...inGroup('Seasonal', [
    common('strong-start', 'Strong Start', 'firstWeekDays', 5, 'Show up on 5 of your first 7 days.'),
    rare('december-show', 'Winter Glow', 'decemberDays', 10, 'Show up on 10 days in December.'),
    rare('december-focus', 'Fireside Focus', 'decemberFocus', 300, 'Focus for 5 hours in December.'),
    rare('new-year', 'Fresh Page', 'newYearDay', 1, "Show up on New Year's Day."),
  ]),
]
/** The same list, for screens that also hold the badges which the user has. */
export const badgeCatalogue = badges

/** How far the statistics that count the diary come without one. */
const mostWithoutDiary: Partial<Record<BadgeStat, number>> = { diaryDays: 0, sectionsTried: 8 }

/** Whoever has such a badge keeps a diary, which is nobody else's business. */
export const tellsOfDiary = ({ stat, target }: Badge): boolean =>
  target > (mostWithoutDiary[stat] ?? Infinity)

export function badgeProgress(badge: Badge, stats: Partial<AllTimeStats>): BadgeProgress {
  const reached = Number(stats[badge.stat]) || 0
  return {
    value: Math.min(reached, badge.target),
    target: badge.target,
    done: reached >= badge.target,
    ratio: Math.min(1, reached / badge.target),
  }
}

export type NextBadge = { readonly badge: Badge; readonly progress: BadgeProgress }

/** The badges still to earn that are nearest, the common ones first among equals. */
export function nextBadges(
  unlocked: Readonly<Record<string, unknown>>,
  stats: Partial<AllTimeStats>,
  count = 3,
): NextBadge[] {
  return badges
    .filter((badge) => !Object.hasOwn(unlocked, badge.id))
    .map((badge) => ({ badge, progress: badgeProgress(badge, stats) }))
    .sort(
      (a, b) =>
        b.progress.ratio - a.progress.ratio ||
        rarityTiers[a.badge.rarity].order - rarityTiers[b.badge.rarity].order,
    )
    .slice(0, count)
}
