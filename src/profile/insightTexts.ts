import type { History } from '@/history/historyService.ts'
import { bestWeekday, focusWindow, steadiestHabit } from '@/history/insights.ts'
import type { YearDay } from '@/history/year.ts'

export type Insight = { readonly kind: 'focus' | 'habit' | 'weekday' | 'mood'; readonly text: string }

type Facts = {
  readonly hours: History['hours']
  readonly habits: Parameters<typeof steadiestHabit>[0]
  readonly days: readonly YearDay[]
  readonly moodFactor: string | undefined
}

/** What the past tells about how somebody works best. */
export function insightTexts({ hours, habits, days, moodFactor }: Facts): readonly Insight[] {
  const focus = focusWindow(hours)
  const habit = steadiestHabit(habits)
  const weekday = bestWeekday(days)
  return [
    focus && {
      kind: 'focus' as const,
      text: `You focus best between ${focus.from} and ${focus.to}. About ${focus.share}% of your focus time happens then.`,
    },
    habit && {
      kind: 'habit' as const,
      text: `${habit.title} is your steadiest habit: you showed up on ${habit.rate}% of its scheduled days lately.`,
    },
    weekday && {
      kind: 'weekday' as const,
      text: `You show up most on ${weekday.label}: ${weekday.days} active ones in the last year.`,
    },
    moodFactor && { kind: 'mood' as const, text: `Your better days often include ${moodFactor}.` },
  ].filter((insight) => !!insight)
}
