/*
 * Provides the article on starting the day in a fixed order. It argues against giving up sleep for
 * a routine, offers a choice of steps, and ends with how to keep a few of them going.
 */
import type { Article } from '../article.ts'

/**
 * The number five appears twice, in the heading "Five steps to choose from" and later in "Choose
 * two steps, not five", so a longer or shorter list changes both. The short version, "curtains,
 * water, done", is made of the first two items and depends on them staying in the list. The two
 * months for a new habit are an average with a wide range around it, not a deadline.
 */
export const mornings: Article = {
  id: 9,
  title: 'Morning Routines',
  summary:
    'A good morning needs no alarm at five. A few calm steps in the same order will carry you into the day.',
  category: 'Routine',
  readTime: '6 min read',
  content: `
<h3>What a routine is for</h3>
<p>Mornings are full of small decisions, and most of them are not worth your thought. When the first half hour runs by itself, you begin the day without a debate. You don't have to get up before the birds for it. Some people are early by nature and some are late, and much of that difference is inborn. A routine that costs you sleep takes more than it gives, so start from the time at which you wake up rested.</p>
<h3>Five steps to choose from</h3>
<ul>
  <li><strong>Let the light in:</strong> Open the curtains, or better, step outside for a few minutes. Daylight is the clearest sign to your body clock that the day has begun.</li>
  <li><strong>Drink something:</strong> A glass of water on the table the night before is an easy first success.</li>
  <li><strong>Move a little:</strong> Stretch, walk around the block or dance in the kitchen. Five minutes count.</li>
  <li><strong>Leave the phone for later:</strong> Messages and news fill your head with other people's plans. Give your own the first turn.</li>
  <li><strong>Name one thing:</strong> Ask what would make today a good day, and write down the answer. It can be a piece of work or a call to your mother.</li>
</ul>
<h3>Make it last</h3>
<p>Choose two steps, not five, and do them in the same order right after you get up. Lay out what you need in the evening. Plan a short version for bad nights and busy days: curtains, water, done. It keeps the habit alive until there is more time. Habits grow slowly. In one well-known study it took people about two months on average, and anywhere from a few weeks to most of a year, until a new one felt automatic. Missing a single day made no real difference.</p>
`,
}
