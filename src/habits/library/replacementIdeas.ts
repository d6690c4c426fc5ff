/** What a text may say, in any case and also inside words, and what to do instead. */
type ReplacementRule = { readonly urge: RegExp; readonly ideas: readonly string[] }

/** The first rule that fits gives the ideas, so the narrow ones stand before the broad ones. */
export const replacementIdeaRules: readonly ReplacementRule[] = [
  {
    urge: /doom|night scroll|scroll.*night|scroll.*bed|bed.*scroll|bed.*phone/is,
    ideas: [
      'Charge my phone outside the bedroom',
      'Read 1 page in bed',
      "Write tomorrow's one thing",
      'Take 3 slow breaths',
    ],
  },
  {
    urge: /skip.*meal|skipping|forget.*eat|forget.*lunch|forget.*breakfast|no breakfast/is,
    ideas: [
      'Eat a piece of fruit',
      'Set a lunch reminder',
      'Drink a glass of water',
      'Prepare something small to eat',
    ],
  },
  {
    urge: /overwork|work late|no break|without break|burn ?out|too long/i,
    ideas: [
      'Stand up and stretch for 2 minutes',
      'Look away from the screen for a minute',
      'Walk to the window and back',
      'Close my laptop at the planned time',
    ],
  },
  {
    urge: /scroll|phone|instagram|reels|tiktok|youtube|social/i,
    ideas: [
      'Read 1 page of a book',
      'Take 3 slow breaths',
      'Write one line in my journal',
      'Stand up and stretch',
    ],
  },
  {
    urge: /snack|junk|sugar|sweets|chips|eat/i,
    ideas: ['Drink a glass of water', 'Eat a piece of fruit', 'Go for a 2-minute walk', 'Chew gum'],
  },
  {
    urge: /smok|vape|cigar/i,
    ideas: ['Take 10 deep breaths', 'Drink a glass of water', 'Go for a 2-minute walk', 'Chew gum'],
  },
  {
    urge: /procrast|delay|put off|avoid/i,
    ideas: ['Work on it for 2 minutes', 'Write the very next step', 'Start a 5-minute focus timer'],
  },
  {
    urge: /late|sleep|stay up|bed/i,
    ideas: ['Put my phone on the charger outside the bedroom', 'Read 1 page in bed', 'Dim the lights'],
  },
  {
    urge: /nail|bite|pick/i,
    ideas: ['Squeeze a stress ball', 'Put on hand cream', 'Clasp my hands for 10 seconds'],
  },
  {
    urge: /game|gaming|binge|netflix|tv|series/i,
    ideas: ['Go for a 2-minute walk', 'Read 1 page', 'Tidy one thing'],
  },
  {
    urge: /coffee|caffeine|soda|cola/i,
    ideas: ['Drink a glass of water', 'Make a herbal tea'],
  },
]

/**
 * The answer when no rule fits, which includes empty and blank text; "stress" ends here too. Since
 * rules also match inside words, a text can miss this list unexpectedly: "chocolate" contains
 * "late" and gets the ideas for sleep. The same array is returned each time, and the test relies
 * on that identity. Keep the `g` flag off the expressions above: `test` would then remember its
 * position between calls, and the same text could give different ideas. The `s` flag on the first
 * two lets their `.*` reach across line breaks.
 */
export const defaultReplacementIdeas: readonly string[] = [
  'Take 3 slow breaths',
  'Drink a glass of water',
  'Go for a 2-minute walk',
  'Write one line about how I feel',
]

/** Good things to do when the urge comes. */
export const replacementIdeas = (text: string): readonly string[] =>
  replacementIdeaRules.find(({ urge }) => urge.test(text))?.ideas ?? defaultReplacementIdeas
