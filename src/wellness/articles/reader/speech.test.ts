/*
 * Checks the voice ranking and the sentence splitter against tables of inputs and expected
 * results. Both are called with plain values, so no speech engine has to be set up first.
 */
import { expect, test } from 'vitest'
import { splitSentences, voiceScore } from './speech.ts'

// The first row adds 20 for English, 5 for US, 100 for natural, 40 for online and 30 for Aria,
// then loses 30 because the voice is not local: 165.
test.each([
  ['en-US', 'Aria Online (Natural)', false, 165],
  ['en-US', 'Zira Desktop', true, 40],
  ['en_IN', 'Neerja', true, 56],
  ['en-GB', 'eSpeak', true, 4],
  ['de-DE', 'Anna', true, -20],
])('%s "%s" (local: %s) scores %i', (lang, name, localService, score) => {
  expect(voiceScore({ lang, name, localService })).toBe(score)
})

// "Yes. No." has 8 characters, under the 25 that a piece needs, so it waits for the next sentence.
// "And that." has no next sentence and joins the piece before it.
test.each<[string, string, readonly string[]]>([
  [
    'short sentences wait for a longer one',
    'Yes. No. A long sentence stands on its own here.',
    ['Yes. No. A long sentence stands on its own here.'],
  ],
  [
    'a short end joins the piece before',
    'This sentence is long enough alone. And that.',
    ['This sentence is long enough alone. And that.'],
  ],
  [
    'a digit, a quote or a capital begins a sentence, a small letter does not',
    'It ended at about half past e.g. seven in the evening. 20 people had come along to it! “Why?” they all asked each other.',
    [
      'It ended at about half past e.g. seven in the evening.',
      '20 people had come along to it!',
      '“Why?” they all asked each other.',
    ],
  ],
  ['white space is one space', '  Only\n  this. ', ['Only this.']],
  ['nothing to say', ' ', []],
])('%s', (_, text, pieces) => {
  expect(splitSentences(text)).toEqual(pieces)
})
