/*
 * Holds the answers of the daily check-in and turns them into one suggested practice, plus a
 * greeting for the time of day. The types are derived from the two lists, so a new level is added
 * there first and then weighed in `suggestPractice`.
 */
import type { PracticeId } from '../practices/practices.ts'

export const energyLevels = [
  { id: 'low', label: 'Low', emoji: '🪫' },
  { id: 'ok', label: 'Okay', emoji: '🔋' },
  { id: 'high', label: 'High', emoji: '⚡' },
] as const
export const stressLevels = [
  { id: 'calm', label: 'Calm', emoji: '🌤\uFE0F' },
  { id: 'tense', label: 'Tense', emoji: '🌥\uFE0F' },
  { id: 'over', label: 'Overwhelmed', emoji: '⛈\uFE0F' },
] as const

/**
 * Becomes 'low' | 'ok' | 'high', which works only because the list is declared `as const`.
 */
export type Energy = (typeof energyLevels)[number]['id']
export type Stress = (typeof stressLevels)[number]['id']

/** How somebody is on one day. */
export type WellnessCheckin = {
  readonly day: string
  readonly energy: Energy | null
  readonly stress: Stress | null
}

export type Suggestion = { readonly id: PracticeId; readonly why: string }

/** One small thing that helps; how tense somebody is counts before how tired. */
export function suggestPractice(energy: Energy, stress: Stress): Suggestion {
  if (stress === 'over')
    return { id: 'sigh', why: 'When it feels like too much, the fastest reset is a long exhale.' }
  // 'ok' and 'high' share the second answer here. Past this block only 'calm' is left, so the
  // lines below look at energy alone.
  if (stress === 'tense')
    return energy === 'low'
      ? { id: 'ground', why: 'Tense and tired: come back to the present first.' }
      : { id: 'box', why: 'Even breathing steadies a busy mind.' }
  if (energy === 'low')
    return { id: 'stretch', why: "Low energy often means you've been still too long. Move a little." }
  if (energy === 'high')
    return { id: 'gratitude', why: "You're doing well. Notice what's working, so it lasts." }
  return { id: 'eyes', why: 'A quick screen break keeps your eyes and attention fresh.' }
}

/**
 * Goes by the local hour, and each limit belongs to the later greeting: 4:59 is "Still up?", 5:00
 * is morning, 12:00 afternoon and 17:00 evening.
 */
export function wellnessGreeting(now: Date): string {
  const hour = now.getHours()
  if (hour < 5) return 'Still up?'
  if (hour < 12) return 'Good morning.'
  return hour < 17 ? 'Good afternoon.' : 'Good evening.'
}
