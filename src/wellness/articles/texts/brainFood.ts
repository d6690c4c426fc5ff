/*
 * Provides one article, on eating for steady energy, as a constant with nothing to run. Reading
 * aloud works from two of its fields: `id` decides whether narration exists, and `content` is
 * turned into blocks by `articleBlocks`.
 */
import type { Article } from '../article.ts'

/**
 * `readTime` is typed by hand and does not follow the length of the text. In the list, each label
 * and its colon sit inside `strong` and the advice follows as plain text. "Water first" ranks the
 * drinks, not the items, so its place at the end is no contradiction. The summary and the first
 * section both deny that a single food makes you clever, so a change to one needs the same change
 * in the other.
 */
export const brainFood: Article = {
  id: 7,
  title: 'Nutrition for Brain Power',
  summary:
    'No single food makes you smart, but steady meals keep you going. Here is what is worth putting on the plate.',
  category: 'Health',
  readTime: '5 min read',
  content: `
<h3>A hungry organ</h3>
<p>Your brain makes up about two percent of your weight and uses about a fifth of the energy your body spends at rest. It needs a steady supply, and your body is good at providing one. No berry, powder or pill has been shown to make healthy people cleverer. What does seem to matter is the pattern of your meals over the years. People who eat plenty of vegetables, beans, whole grains, fish and olive oil tend to keep a healthier heart, and often a sharper mind, into old age.</p>
<h3>What to put on the plate</h3>
<ul>
  <li><strong>Vegetables and fruit:</strong> Let them fill about half of the plate, and change the kinds through the week. Frozen ones are fine too.</li>
  <li><strong>Whole grains:</strong> Oats, brown rice and dark bread keep you full for longer than white bread or sweets do.</li>
  <li><strong>Beans, eggs, fish or lean meat:</strong> Some protein at lunch helps to carry you through the afternoon without a hunt for biscuits.</li>
  <li><strong>Nuts and seeds:</strong> A small handful makes a good snack. They keep well in a drawer, too.</li>
  <li><strong>Water first:</strong> Make it your everyday drink. It has no sugar, costs next to nothing and goes with every meal.</li>
</ul>
<h3>Eat for a steady afternoon</h3>
<p>Many people feel sleepy after lunch. Part of it is simply the time of day, and a very large meal makes it worse. Eat a normal portion, walk for ten minutes afterwards and keep your easier tasks for that hour. Coffee is fine for most people, but it works best early in the day and doesn't replace a meal. If you have diabetes, an allergy, another illness or a difficult history with food, the advice of your own doctor or dietitian comes before anything you read here.</p>
`,
}
