/*
 * Offers ready-made habits together with the emojis and daily routines to choose from. An entry
 * names the routine it follows, and its time of day is looked up from that routine when the module
 * loads, so the two cannot disagree. The identities are plain strings that have to match the texts
 * of the identity ideas, which the library test checks and the compiler does not.
 */
import type { HabitColor, TimeOfDay } from '../habit.ts'

/**
 * The library also uses emojis that are not in this list, such as 🎯 and 🌿, so a habit's emoji need
 * not be found here. The test asks for an icon for all of them, so add the icon along with a new
 * emoji.
 */
export const habitEmojis: readonly string[] = [
  '📚',
  '🧘',
  '💧',
  '🏃',
  '🚶',
  '✍️',
  '🗣️',
  '🧹',
  '💰',
  '😴',
  '💪',
  '📞',
  '🎸',
  '🥗',
  '🌱',
  '🧠',
  '🎨',
  '🙏',
]

/** Things that happen every day anyway: a new habit holds on to one of them. */
const routineTimes = {
  'wake up': 'morning',
  'pour my morning coffee': 'morning',
  'brush my teeth': 'evening',
  'have breakfast': 'morning',
  'sit down at my desk': 'morning',
  'finish lunch': 'afternoon',
  'get home': 'evening',
  'finish dinner': 'evening',
  'get into bed': 'evening',
} as const satisfies Readonly<Record<string, TimeOfDay>>
/**
 * `satisfies` checks the times but keeps the exact keys, where an annotation with `Record<string,
 * …>` would widen this to string. A misspelt cue in the library therefore fails to compile.
 */
type Routine = keyof typeof routineTimes

/**
 * The cast is needed because `Object.keys` returns plain strings. The order is that in which the
 * routines are written above, from "wake up" to "get into bed", and not strictly that of the day:
 * "brush my teeth" is an evening routine in third place.
 */
export const commonRoutines = Object.keys(routineTimes) as readonly Routine[]

export type LibraryHabit = {
  readonly title: string
  readonly emoji: string
  readonly color: HabitColor
  /** The version that takes two minutes; a check-in counts it. */
  readonly tiny: string
  /**
   * The longer version for good days. Its words count in the test that looks for the habit's
   * identity among the suggestions.
   */
  readonly full: string
  /** One of the identity ideas. */
  readonly identity: string
  /**
   * A key of the routine table, which is what makes the lookup of `time` total.
   */
  readonly cue: Routine
  /**
   * Derived from `cue`, so it is not written in the entries.
   */
  readonly time: TimeOfDay
}

/**
 * Leaving out `time` stops an entry from setting its own: "Walk" has the cue "finish lunch" and so
 * becomes an afternoon habit. Titles should stay unique, since the test finds a habit by its
 * title. After rewording a title, `tiny` or `full`, run that test: the words must still bring
 * `identity` among the first eight suggestions.
 */
const habits: readonly Omit<LibraryHabit, 'time'>[] = [
  {
    title: 'Read',
    emoji: '📚',
    color: 'blue',
    tiny: 'Read 1 page',
    full: 'Read for 20 minutes',
    identity: 'reads every day',
    cue: 'get into bed',
  },
  {
    title: 'Meditate',
    emoji: '🧘',
    color: 'violet',
    tiny: 'Take 3 slow breaths',
    full: 'Meditate for 10 minutes',
    identity: 'stays calm under pressure',
    cue: 'wake up',
  },
  {
    title: 'Drink water',
    emoji: '💧',
    color: 'teal',
    tiny: 'Drink a glass of water',
    full: 'Fill a bottle and finish it by noon',
    identity: 'drinks enough water',
    cue: 'wake up',
  },
  {
    title: 'Exercise',
    emoji: '🏃',
    color: 'green',
    tiny: 'Put on my workout clothes',
    full: 'Work out for 30 minutes',
    identity: 'moves every day',
    cue: 'get home',
  },
  {
    title: 'Walk',
    emoji: '🚶',
    color: 'green',
    tiny: 'Walk to the end of the street',
    full: 'Walk for 20 minutes',
    identity: 'moves every day',
    cue: 'finish lunch',
  },
  {
    title: 'Get morning light',
    emoji: '☀️',
    color: 'amber',
    tiny: 'Step outside for 2 minutes',
    full: 'Spend 10 minutes outside in daylight',
    identity: 'sleeps well',
    cue: 'have breakfast',
  },
  {
    title: 'Eat a vegetable',
    emoji: '🥗',
    color: 'green',
    tiny: 'Eat one bite of a vegetable',
    full: 'Fill half my plate with vegetables',
    identity: 'eats real food',
    cue: 'finish lunch',
  },
  {
    title: 'Wind down',
    emoji: '😴',
    color: 'violet',
    tiny: 'Put my phone on the charger outside the bedroom',
    full: 'Screens off 1 hour before bed',
    identity: 'sleeps well',
    cue: 'brush my teeth',
  },
  {
    title: 'No phone for 30 minutes',
    emoji: '📵',
    color: 'slate',
    tiny: 'Leave my phone in another room while I get ready',
    full: 'No phone for the first 30 minutes of the day',
    identity: 'stays calm under pressure',
    cue: 'wake up',
  },
  {
    title: 'Plan tomorrow',
    emoji: '🗓️',
    color: 'blue',
    tiny: 'Write down one thing for tomorrow',
    full: 'Choose my top three and when I will do them',
    identity: 'plans their day',
    cue: 'finish dinner',
  },
  {
    title: 'Deep work block',
    emoji: '🎯',
    color: 'coral',
    tiny: 'Work on one thing for 10 minutes',
    full: 'One 50-minute block with no interruptions',
    identity: 'does deep work',
    cue: 'sit down at my desk',
  },
  {
    title: 'Learn a skill',
    emoji: '🎓',
    color: 'rose',
    tiny: 'Open my lesson and do one exercise',
    full: 'Practice for 25 minutes',
    identity: 'learns something new',
    cue: 'pour my morning coffee',
  },
  {
    title: 'Gratitude',
    emoji: '🙏',
    color: 'amber',
    tiny: 'Name one good thing about today',
    full: 'Write down three good things and why they happened',
    identity: 'takes time to reflect',
    cue: 'get into bed',
  },
  {
    title: 'Journal',
    emoji: '✍️',
    color: 'amber',
    tiny: 'Write one sentence about today',
    full: 'Fill a page in my journal',
    identity: 'writes regularly',
    cue: 'finish dinner',
  },
  {
    title: 'Tidy up',
    emoji: '🧹',
    color: 'slate',
    tiny: 'Put 3 things back where they belong',
    full: 'Tidy one room for 10 minutes',
    identity: 'keeps a tidy space',
    cue: 'finish dinner',
  },
  {
    title: 'Track spending',
    emoji: '💰',
    color: 'amber',
    tiny: 'Write down today’s spending',
    full: 'Review my budget',
    identity: 'is good with money',
    cue: 'get into bed',
  },
  {
    title: 'Reach out',
    emoji: '📞',
    color: 'rose',
    tiny: 'Send one friend a message',
    full: 'Call a friend or set a time to meet',
    identity: 'stays in touch with people',
    cue: 'finish lunch',
  },
  {
    title: 'Call family',
    emoji: '👨\u200D👩\u200D👧',
    color: 'coral',
    tiny: 'Send my family a photo or a hello',
    full: 'Call someone in my family',
    identity: 'shows up for family',
    cue: 'get home',
  },
  {
    title: 'Take a mindful break',
    emoji: '🌿',
    color: 'teal',
    tiny: 'Look out of the window for 1 minute',
    full: 'Take 10 minutes away from every screen',
    identity: 'is kind to themselves',
    cue: 'finish lunch',
  },
]

/** Proven habits to start from. */
export const habitLibrary: readonly LibraryHabit[] = habits.map((habit) => ({
  ...habit,
  time: routineTimes[habit.cue],
}))
