import type { MomentumStats, QuestCaps } from '@/rewards/stats/momentumStats.ts'

export type QuestTheme = 'tasks' | 'focus' | 'habits' | 'calm' | 'reflect' | 'plan' | 'goals' | 'consistency'

export type Quest<Stat extends string = string> = {
  readonly id: string
  readonly theme: QuestTheme
  /** The name of an icon. */
  readonly icon: string
  readonly title: string
  readonly stat: Stat
  readonly target: number
  /** What the user must have for the quest to make sense. */
  readonly needs?: keyof QuestCaps
}

const quest = <Stat extends string>(
  id: string,
  theme: QuestTheme,
  icon: string,
  title: string,
  stat: Stat,
  target: number,
  needs?: keyof QuestCaps,
): Quest<Stat> => ({ id, theme, icon, title, stat, target, ...(needs && { needs }) })

export const dailyQuestPool: readonly Quest<keyof MomentumStats['today']>[] = [
  quest('tasks3', 'tasks', 'CheckCircle', 'Finish 3 tasks', 'tasksDone', 3),
  quest('tasks5', 'tasks', 'ListChecks', 'Finish 5 tasks', 'tasksDone', 5),
  quest('hightask', 'tasks', 'Flag', 'Finish a high-priority task', 'highTasksDone', 1),
  quest('focustask', 'tasks', 'Target', "Finish a task from Today's Focus", 'focusTaskDone', 1),
  quest('focus25', 'focus', 'Timer', 'Focus for 25 minutes', 'focusMinutes', 25),
  quest('focus50', 'focus', 'Hourglass', 'Focus for 50 minutes', 'focusMinutes', 50),
  quest('session25', 'focus', 'Timer', 'Do one 25-minute focus session', 'longestSession', 25),
  quest('sessions2', 'focus', 'Repeat', 'Do two focus sessions of 25+ minutes', 'fullSessions', 2),
  quest('earlyfocus', 'focus', 'Sunrise', 'Start a focus session before 10 am', 'earlySessions', 1),
  quest('habits2', 'habits', 'Repeat', 'Check in 2 habits', 'habitsChecked', 2, 'habits2'),
  quest('allhabits', 'habits', 'Sprout', 'Check in every habit due today', 'habitsAllDone', 1, 'habitDue'),
  quest('wellness1', 'calm', 'Leaf', 'Do one wellness practice', 'wellness', 1),
  quest('wellness2', 'calm', 'Flower2', 'Do two wellness practices', 'wellness', 2),
  quest('breakafter', 'calm', 'Coffee', 'Take a real break after a focus session', 'breakAfter', 1),
  quest('diary1', 'reflect', 'BookOpen', 'Write in your diary', 'diary', 1),
  quest('notes3', 'reflect', 'StickyNote', 'Capture three notes', 'notesToday', 3),
  quest('plan3', 'plan', 'ListTodo', 'Pick 3 things for today', 'planned', 3),
  quest('closeday', 'plan', 'Moon', 'Close your day: plan tomorrow', 'closedToday', 1),
  quest('calendar1', 'plan', 'CalendarPlus', 'Add something to your calendar', 'eventsToday', 1),
  quest('step1', 'goals', 'Mountain', 'Move a goal step to done', 'stepsToday', 1, 'goalsOpen'),
]

export const weeklyQuestPool: readonly Quest<keyof MomentumStats['week']>[] = [
  quest('w-focus5h', 'focus', 'Timer', 'Focus for 5 hours this week', 'focusMinutes', 300),
  quest('w-focus10h', 'focus', 'Hourglass', 'Focus for 10 hours this week', 'focusMinutes', 600),
  quest('w-show5', 'consistency', 'Flame', 'Show up on 5 days this week', 'showUpDays', 5),
  quest('w-tasks15', 'tasks', 'CheckCircle', 'Finish 15 tasks this week', 'tasksDone', 15),
  quest(
    'w-habits12',
    'habits',
    'Repeat',
    'Make 12 habit check-ins this week',
    'habitsChecked',
    12,
    'habits2',
  ),
  quest(
    'w-perfect3',
    'habits',
    'Sprout',
    'Have 3 perfect habit days this week',
    'perfectDays',
    3,
    'perfectWeek',
  ),
  quest('w-steps3', 'goals', 'Mountain', 'Finish 3 goal steps this week', 'stepsDone', 3, 'goalsOpen'),
  quest('w-calm5', 'calm', 'Leaf', 'Do 5 wellness practices this week', 'wellness', 5),
  quest('w-diary4', 'reflect', 'BookOpen', 'Write in your diary on 4 days this week', 'diaryDays', 4),
]
