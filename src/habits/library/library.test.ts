/*
 * Checks the suggestions against the real library data instead of samples, so a reworded habit or
 * keyword can fail here. It covers the ranking of identities, the choice of replacement rule and
 * the icons.
 */
import { describe, expect, it, test } from 'vitest'
import { iconForEmoji } from '@/ui/icons/emoji.ts'
import { habitEmojis, habitLibrary } from './habitLibrary.ts'
import { identityIdeas, starterIdentities, suggestIdentities } from './identityIdeas.ts'
import { defaultReplacementIdeas, replacementIdeaRules, replacementIdeas } from './replacementIdeas.ts'

/**
 * Joins the texts of a library habit the way the suggestions are meant to receive them. An unknown
 * title throws.
 */
const wordsOf = (title: string) => {
  const { tiny, full } = habitLibrary.find((habit) => habit.title === title)!
  return `${title} ${tiny} ${full}`
}

describe('identity ideas', () => {
  it.each([
    ['', starterIdentities],
    ['xyzzy for the day', starterIdentities],
    [
      wordsOf('Read'),
      ['reads every day', ...starterIdentities.filter((identity) => identity !== 'reads every day')],
    ],
    [
      wordsOf('Meditate'),
      [
        'stays calm under pressure',
        'takes time to reflect',
        'reads every day',
        'moves every day',
        'sleeps well',
        'learns something new',
        'does deep work',
        'plans their day',
      ],
    ],
  ])('for "%s"', (text, top) => {
    const suggestions = suggestIdentities(text)
    expect(suggestions.top).toEqual(top)
    expect(suggestions.more).toEqual(
      identityIdeas.map((idea) => idea.text).filter((idea) => !top.includes(idea)),
    )
  })

  it('counts how often a text fits, and takes word beginnings from four letters on', () => {
    // Both ideas have one hit, since the keyword "wind" begins "window", so the listed order
    // decides.
    expect(suggestIdentities('Walk to the window').top.slice(0, 2)).toEqual([
      'moves every day',
      'sleeps well',
    ])
    expect(suggestIdentities('Run, then drink water').top[0]).toBe('drinks enough water')
    expect(suggestIdentities('Runway').top).toEqual(starterIdentities)
  })

  it('offers the identity of each habit of the library among the first', () => {
    // Collecting the misses makes a failure show which habits are affected.
    const missed = habitLibrary.filter(
      ({ title, identity }) => !suggestIdentities(wordsOf(title)).top.includes(identity),
    )
    expect(missed).toEqual([])
  })
})

// The number is the index of the expected rule, so inserting or moving a rule means renumbering.
// "chocolate" gets rule 7 because it contains "late", while "eat chocolate" stops earlier, at rule
// 4.
test.each([
  ['scroll my phone in bed', 0],
  ['Phone in bed', 3],
  ['work late', 2],
  ['Burnout', 2],
  ['eat chocolate', 4],
  ['chocolate', 7],
  ['stress bored on my phone', 3],
  ['stress', null],
  ['  ', null],
])('ideas in place of "%s"', (urge, rule) => {
  // `toBe` compares the array itself, which proves which rule answered even if two had equal
  // texts.
  expect(replacementIdeas(urge)).toBe(
    rule === null ? defaultReplacementIdeas : replacementIdeaRules[rule]!.ideas,
  )
})

test('every habit and every choice has an icon of its own', () => {
  const emojis = [...habitEmojis, ...habitLibrary.map(({ emoji }) => emoji)]
  expect(emojis.filter((emoji) => !iconForEmoji(emoji))).toEqual([])
})
