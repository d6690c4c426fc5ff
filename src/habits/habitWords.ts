import { atMinutes, calendarClockOptions, formatTimeOfDay } from '@/dates/dates.ts'
import { parseTypedTime } from '@/ui/pickers/typedTime.ts'
import { type Habit, streakMilestones } from './habit.ts'

export function strengthLabel(strength: number): string {
  if (strength >= 0.9) return 'Automatic'
  if (strength >= 0.6) return 'Strong'
  if (strength >= 0.3) return 'Growing'
  return strength > 0 ? 'Forming' : 'New'
}

/** Leaves abbreviations and single letters alone: "TV" stays "TV". */
export const lowerFirstLetter = (text: string): string =>
  /^[A-Z][a-z]/.test(text) ? text.charAt(0).toLowerCase() + text.slice(1) : text

export function streakMilestoneLabel(length: number, unit: string): string | null {
  if (!streakMilestones.includes(length)) return null
  if (unit === 'week') return `${length} weeks in a row`
  return length === 66 ? '66 days. This is becoming automatic.' : `${length}-day streak`
}

/** A time cue is kept as words of the 12-hour clock, whichever clock the user reads. Null for words that are no time. */
export const minutesOfCue = (cue: string): number | null => parseTypedTime(cue, true)

export function timeCueLabel(cue: string): string {
  const minutes = calendarClockOptions.hour12 ? null : minutesOfCue(cue)
  return minutes === null ? cue : formatTimeOfDay(atMinutes(new Date(), minutes))
}

/** The words before the field are often typed once more: "I brush my teeth", "after dinner". */
function afterWords(cue: string): string {
  if (/^after\s/i.test(cue)) return `A${cue.slice(1)}`
  return /^i[\s'’]/i.test(cue) ? `After I${cue.slice(1)}` : `After I ${lowerFirstLetter(cue)}`
}

/** A habit's plan as one sentence; empty when there is nothing to say yet. */
export function intentionSentence(
  habit: Partial<Pick<Habit, 'title' | 'tiny_version' | 'cue' | 'cue_type' | 'place'>>,
): string {
  const tiny = lowerFirstLetter((habit.tiny_version?.trim() || habit.title || '').trim())
  const cue = (habit.cue ?? '').trim()
  const place = (habit.place ?? '').trim()
  const plan = place ? `${tiny} ${place}` : tiny
  if (!cue) return tiny ? `I will ${plan}.` : ''
  if (habit.cue_type === 'urge')
    return `When I feel the urge to ${lowerFirstLetter(cue)}, I will ${plan} instead.`
  if (habit.cue_type === 'time') return `At ${timeCueLabel(cue)}, I will ${plan}.`
  return `${afterWords(cue)}, I will ${plan}.`
}

/** The cue under a habit's name; empty without one. */
export function habitCueLine(habit: Pick<Habit, 'cue' | 'cue_type'>): string {
  const cue = (habit.cue ?? '').trim()
  if (!cue) return ''
  if (habit.cue_type === 'time') return `At ${timeCueLabel(cue)}`
  return habit.cue_type === 'urge' ? `When you feel the urge to ${lowerFirstLetter(cue)}` : afterWords(cue)
}
