import { dayPhase, type DayPhase } from '@/dates/dayPhase.ts'

/** The light that a place stands in. The long evening of the day's phases has a dusk and a night. */
export type SceneHour = DayPhase | 'night'

const nightfall = 21

export function sceneHour(day: Parameters<typeof dayPhase>[0] & { readonly now: Date }): SceneHour {
  const phase = dayPhase(day)
  const hour = day.now.getHours()
  return phase === 'evening' && (hour >= nightfall || hour < 12) ? 'night' : phase
}

/** When lamps are lit. */
export const isDark = (hour: SceneHour): boolean => hour === 'evening' || hour === 'night'
