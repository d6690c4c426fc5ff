/*
 * Stores what this device has already shown, and reads it back for the planning.
 */
import { readStored, writeStored } from '@/platform/index.ts'
import type { SeenMarkers } from './planReveal.ts'

const dayKey = 'momentum_streak_seen_day'
const xpKey = 'momentum_xp_seen'

export function readSeenMarkers(): SeenMarkers {
  // A missing or unreadable value parses to NaN and becomes null, as on a first visit.
  const xp = Number.parseFloat(readStored(xpKey) ?? '')
  return { day: readStored(dayKey), xp: Number.isFinite(xp) ? xp : null }
}

export const markStreakSeen = (day: string): void => void writeStored(dayKey, day)
export const markXpSeen = (xp: number): void => void writeStored(xpKey, String(xp))
