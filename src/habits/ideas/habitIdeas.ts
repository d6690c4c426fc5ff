/*
 * Holds the ideas as constant data, which the cards and the reader both show. Their order matters:
 * cards and reader refer to an idea by its index, so moving an entry changes its place in both.
 */
import type { HabitColor } from '../habit.ts'

export type HabitIdea = {
  /**
   * A closed union, because the drawings are looked up by it. It also serves as the React key in
   * both lists, so two entries must not share an id, which the types do not check.
   */
  readonly id: 'shortcut' | 'loop' | 'small' | 'replace'
  /**
   * Ends up in `data-hue`, from which the styles take the colour.
   */
  readonly color: HabitColor
  readonly title: string
  /**
   * Appears on the card, while `body` and `tip` appear in the reader.
   */
  readonly short: string
  readonly body: string
  readonly tip: string
}

/** How habits work, in four short reads. */
export const habitIdeas: readonly HabitIdea[] = [
  {
    id: 'shortcut',
    color: 'teal',
    title: 'A habit is a shortcut',
    short: 'Repetition builds it, not willpower.',
    body: 'The first times take a decision. Each repetition in the same situation asks for a little less of one, until the situation starts the habit by itself. On average that takes about two months, and a missed day hardly changes it.',
    tip: 'Watch the strength of a habit grow from “New” toward “Automatic”. That is the shortcut being built.',
  },
  {
    id: 'loop',
    color: 'violet',
    title: 'Every habit is a loop',
    short: 'Cue, craving, action, reward.',
    body: 'Something reminds you, you want how it will feel, you act, and it feels good. The cue is the part you can choose: the clearer it is, the less there is to remember.',
    tip: 'Tie it to something you already do: “After I pour my morning coffee, I will read 1 page.”',
  },
  {
    id: 'small',
    color: 'amber',
    title: 'Start smaller than feels useful',
    short: 'Two minutes are enough to show up.',
    body: 'A version so small that you can do it on your worst day keeps the habit alive. On good days you will do more on your own. One page still makes you someone who reads.',
    tip: 'Missing once happens to everyone. Never miss twice: the next day, do just the tiny version.',
  },
  {
    id: 'replace',
    color: 'coral',
    title: 'Bad habits are replaced, not deleted',
    short: 'Keep the urge, change what follows it.',
    body: 'The urge to scroll, snack or smoke rarely leaves because you tell it to. It can lead somewhere else, though: to something quick that gives you part of what you were after.',
    tip: 'Pellmora only tracks the good replacement. There is no counter for the days you slipped.',
  },
]
