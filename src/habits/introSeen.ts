/*
 * Keeps a flag under `habits_intro_seen`, with false as its fallback.
 */
import { flag } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'

export const habitsIntroSeen = storedValue({
  key: 'habits_intro_seen',
  fallback: false,
  parse: flag,
  follows: true,
})
