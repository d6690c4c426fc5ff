/*
 * Gives each leaf word the text that people read; the `Record` type makes a word without a label a
 * compile error.
 */
import type { LeafWord } from '@bridge/groveRules.ts'

export const leafWordLabels: Readonly<Record<LeafWord, string>> = {
  nice: 'Nice one',
  keep_going: 'Keep going',
  proud: 'Proud of you',
  with_you: 'With you',
}
