export type ArticleAction =
  | { readonly kind: 'task'; readonly title: string }
  | {
      readonly kind: 'habit'
      readonly title: string
      /** The smallest version of the habit. */
      readonly tiny: string
      /** Completes "After I ...". */
      readonly cue: string
    }

export type ArticleExtras = {
  readonly emoji: string
  /** The cover's gradient; the second colour also marks the drawing's accents. */
  readonly colors: readonly [string, string]
  readonly takeaway: string
  readonly action: ArticleAction | null
}

const task = (title: string): ArticleAction => ({ kind: 'task', title })
const habit = (title: string, tiny: string, cue: string): ArticleAction => ({
  kind: 'habit',
  title,
  tiny,
  cue,
})

const defaultExtras: ArticleExtras = {
  emoji: '📖',
  colors: ['#4988c4', '#2b5f8f'],
  takeaway: '',
  action: null,
}

export const articleExtrasById: Readonly<Record<number, ArticleExtras>> = {
  1: {
    emoji: '🎯',
    colors: ['#4988c4', '#2b5f8f'],
    takeaway: 'One protected block for one demanding task is worth more than a busy day.',
    action: task('Block 45 minutes for your hardest task'),
  },
  2: {
    emoji: '🧘',
    colors: ['#8b72e8', '#5b47b0'],
    takeaway: 'Your mind will wander. Noticing it and coming back is the whole exercise.',
    action: habit('One mindful minute', 'Take three quiet breaths', 'pour my morning coffee'),
  },
  3: {
    emoji: '😴',
    colors: ['#3d4f8f', '#1f2a55'],
    takeaway: 'Get up at the same time each day, and let the last hour of the evening be dull.',
    action: habit('Wind down without a screen', 'Put the phone away for the night', 'brush my teeth'),
  },
  4: {
    emoji: '📵',
    colors: ['#2bb3a8', '#1a7a72'],
    takeaway: "Don't fight your phone with willpower. Change what it puts in front of you.",
    action: task('Turn off every alert that no person sent'),
  },
  5: {
    emoji: '🍅',
    colors: ['#e77b5c', '#b0492f'],
    takeaway: "Don't promise to finish. Promise to stay with it until the bell rings.",
    action: task('Work one 25-minute round on one task'),
  },
  6: {
    emoji: '🏡',
    colors: ['#43b86b', '#2a7a46'],
    takeaway: 'When work and home share a roof, the day needs a clear beginning and a clear end.',
    action: habit('Walk outside once a day', 'Step outside for one minute', 'finish lunch'),
  },
  7: {
    emoji: '🥗',
    colors: ['#e0a23a', '#a6701c'],
    takeaway: 'No single food makes you clever. Good, regular meals carry you through the day.',
    action: task('Plan one good lunch and buy what it needs'),
  },
  8: {
    emoji: '🙅',
    colors: ['#d9628f', '#9c3d62'],
    takeaway: 'A clear and friendly no protects the things you have already said yes to.',
    action: task('Say a kind no to one request you regret'),
  },
  9: {
    emoji: '🌅',
    colors: ['#f2a65a', '#c0663a'],
    takeaway: 'Two small steps in the same order are enough to begin the day well.',
    action: habit('Get morning light', 'Open the curtains and look outside', 'wake up'),
  },
  10: {
    emoji: '🔋',
    colors: ['#7d8a9c', '#4c5768'],
    takeaway: 'Rest helps little while the load stays the same. Take something off, and ask for help.',
    action: task('Find one duty that can wait or be passed on'),
  },
  11: {
    emoji: '⏱️',
    colors: ['#4988c4', '#3a6fa3'],
    takeaway: 'If it takes less than two minutes, do it now. If it is big, begin with two minutes.',
    action: task('Do three things that take two minutes each'),
  },
  12: {
    emoji: '💧',
    colors: ['#5ea6dd', '#2f6f9f'],
    takeaway: 'Keep water in sight and drink when you are thirsty. Most people need no counting.',
    action: habit('Drink a glass of water', 'Take three sips of water', 'wake up'),
  },
  13: {
    emoji: '✍️',
    colors: ['#b7773a', '#7d4d22'],
    takeaway: 'On paper a worry has to become a sentence, and a sentence has an end.',
    action: task('Write three honest lines about today'),
  },
  14: {
    emoji: '🏃',
    colors: ['#43b86b', '#25784a'],
    takeaway: 'The step from no movement to a little brings the largest gain.',
    action: habit('Take a brisk ten-minute walk', 'Put on my shoes and step outside', 'finish lunch'),
  },
  15: {
    emoji: '🪴',
    colors: ['#2bb3a8', '#1b7d75'],
    takeaway: 'Light from the side, a screen at eye height and a clear desk make work easier.',
    action: task('Raise the screen and clear half the desk'),
  },
  16: {
    emoji: '☕',
    colors: ['#c58b5a', '#8a5a34'],
    takeaway: 'Take a short break before you need one, and make it unlike the work.',
    action: task('Take one real break without your phone'),
  },
  17: {
    emoji: '📚',
    colors: ['#8b72e8', '#6550c0'],
    takeaway: 'Ten minutes a day become a shelf of books. Close the page and recall what it said.',
    action: habit('Read for ten minutes', 'Read one page', 'get into bed'),
  },
  18: {
    emoji: '🎧',
    colors: ['#e77b5c', '#a44f36'],
    takeaway: 'Work with words goes best with music that has none, or with silence.',
    action: task('Choose one calm playlist for focused work'),
  },
  19: {
    emoji: '🗺️',
    colors: ['#4988c4', '#6a8fd0'],
    takeaway: 'Make the goal clear, plan for the bad days and look at it once a week.',
    action: task('Write down one goal and its first small step'),
  },
  20: {
    emoji: '🙏',
    colors: ['#e0a23a', '#c97a3a'],
    takeaway: 'Name one good thing exactly, and say thank you to someone who had a part in it.',
    action: habit('Note one good thing', 'Name one good thing about today', 'get into bed'),
  },
}

export const getArticleExtras = (id?: number | null): ArticleExtras =>
  (id != null && Object.hasOwn(articleExtrasById, id) && articleExtrasById[id]) || defaultExtras
