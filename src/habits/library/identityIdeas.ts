/** Ends the sentence "I'm becoming someone who…". */
export type IdentityIdea = { readonly text: string; readonly keywords: string }

/** Their order decides between ideas that fit equally well. */
export const identityIdeas: readonly IdentityIdea[] = [
  {
    text: 'moves every day',
    keywords: 'exercise workout run walk gym stretch yoga move body sport steps outside',
  },
  {
    text: 'sleeps well',
    keywords: 'sleep bed wind down night rest nap screens phone light daylight sun morning',
  },
  { text: 'eats real food', keywords: 'eat food vegetable fruit meal cook snack diet sugar junk' },
  { text: 'drinks enough water', keywords: 'water drink hydrate glass' },
  {
    text: 'stays calm under pressure',
    keywords: 'meditate calm breath breathe stress anxiety mindful relax pause',
  },
  { text: 'reads every day', keywords: 'read book page article' },
  { text: 'takes time to reflect', keywords: 'journal reflect gratitude think review diary thankful' },
  { text: 'does deep work', keywords: 'deep work focus project code write study career' },
  { text: 'learns something new', keywords: 'learn language lesson course skill study practice' },
  { text: 'finishes what they start', keywords: 'finish complete project task procrastinate habit' },
  { text: 'plans their day', keywords: 'plan tomorrow schedule list priorities' },
  { text: 'keeps a tidy space', keywords: 'tidy clean declutter laundry dishes room desk' },
  { text: 'is good with money', keywords: 'money spend spending save budget finance invest' },
  {
    text: 'stays in touch with people',
    keywords: 'call message friend reach out text people social',
  },
  { text: 'is kind to themselves', keywords: 'kind rest break self care gentle mindful forgive' },
  { text: 'shows up for family', keywords: 'family parents mom dad call kids sibling home' },
  {
    text: 'makes something every day',
    keywords: 'create draw paint music guitar piano art craft design build',
  },
  { text: 'writes regularly', keywords: 'write journal blog story poem words sentence' },
]

/** They fill up the suggestions when few or none fit. */
export const starterIdentities: readonly string[] = [
  'reads every day',
  'moves every day',
  'sleeps well',
  'stays calm under pressure',
  'learns something new',
  'does deep work',
  'plans their day',
  'is kind to themselves',
]

/**
 * These words are dropped from the habit's text and from the ideas alike. Several ideas contain
 * "every day", so without this any text with "day" in it would seem to fit them. "spend" is here
 * because "Spend 10 minutes outside" is not about money; "spending" still counts.
 */
const identityStopWords: ReadonlySet<string> = new Set(
  'the and for one get step with minute minutes day every something my spend'.split(' '),
)
const shortestWord = 3
/**
 * Shorter words have to be equal, which keeps "run" away from "runway".
 */
const shortestBeginning = 4
/**
 * The starters are just as many, so they fill the list alone when nothing fits.
 */
const shownFirst = 8

/**
 * Anything but a to z separates words, so digits vanish and an accented letter splits its word.
 * Repeated words stay in and count again as hits.
 */
export const keywordsOf = (text: string): readonly string[] =>
  text
    .toLowerCase()
    .split(/[^a-z]+/)
    .filter((word) => word.length >= shortestWord && !identityStopWords.has(word))

/** "walk" fits "walking", but "run" does not fit "runway". */
export function wordsMatch(one: string, other: string): boolean {
  const [shorter, longer] = one.length <= other.length ? [one, other] : [other, one]
  return shorter === longer || (shorter.length >= shortestBeginning && longer.startsWith(shorter))
}

/**
 * Built once on load, so it has to stand below the stop words and the length limits that
 * `keywordsOf` reads. Adding the idea's own text makes "touch" count for "stays in touch with
 * people".
 */
const ideasWithWords = identityIdeas.map(({ text, keywords }) => ({
  text,
  words: keywordsOf(`${keywords} ${text}`),
}))

export type IdentitySuggestions = { readonly top: readonly string[]; readonly more: readonly string[] }

/** Who somebody becomes by the habit that the text describes, the best fit first. */
export function suggestIdentities(text: string): IdentitySuggestions {
  const wanted = keywordsOf(text)
  // "Run, then drink water" gives one hit for "moves every day" and two for "drinks enough water",
  // which comes first. The sort is stable, so ties keep the order of `identityIdeas`.
  const fitting = ideasWithWords
    .map((idea) => ({
      text: idea.text,
      hits: wanted.filter((word) => idea.words.some((known) => wordsMatch(word, known))).length,
    }))
    .filter(({ hits }) => hits > 0)
    .toSorted((a, b) => b.hits - a.hits)
    .map((idea) => idea.text)
  // A set keeps the first occurrence, so a starter that fits holds its better place and is not
  // repeated.
  const top = [...new Set([...fitting, ...starterIdentities])].slice(0, shownFirst)
  // The remaining ideas, in their listed order and not by fit. Fitting ideas beyond the eighth
  // land here too.
  return { top, more: identityIdeas.map((idea) => idea.text).filter((idea) => !top.includes(idea)) }
}
