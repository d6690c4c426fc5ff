/*
 * Provides the article on reading as static data, with title, summary, category and reading time
 * beside an HTML body. The annotation with the imported type lets the compiler report a missing or
 * misspelt field here, where the text is written, and not first where the article is used.
 */
import type { Article } from '../article.ts'

/**
 * The claim about ten books rests on simple arithmetic: ten minutes on 365 days are 3650 minutes,
 * or nearly 61 hours, which leaves about six hours for a book. Whoever changes the minutes or the
 * number of books should work it out again, and look at the summary, which names the ten minutes
 * too. The list items open with a phrase in strong that ends in a colon; a new item should follow
 * that pattern.
 */
export const reading: Article = {
  id: 17,
  title: 'Reading for Growth',
  summary:
    'Ten minutes a day can carry you through many books a year. Learn to choose them well and to remember more.',
  category: 'Mindset',
  readTime: '6 min read',
  content: `
<h3>Small pages add up</h3>
<p>At an ordinary pace, ten minutes of reading a day come to roughly ten books of middling length in a year. You don't have to find long free evenings for that. You need a book that is close at hand and a moment that returns each day, such as the train ride or the last minutes before you turn off the light. A good book lets you spend a few hours in the company of someone who has thought about one thing for years. Few other pleasures cost so little.</p>
<h3>How to get more out of a book</h3>
<ul>
  <li><strong>Choose freely, stop freely:</strong> You owe a book nothing. If it has not caught you after fifty pages, give it to someone else. People who enjoy their books read more of them.</li>
  <li><strong>Ask before you read:</strong> What do I want to know? A question turns you from a passenger into a driver.</li>
  <li><strong>Close it and remember:</strong> At the end of a chapter, look away and tell yourself what it said. Trying to recall something makes it stay far better than reading it twice.</li>
  <li><strong>Use one thing:</strong> Pick a single idea and try it this week. An idea that you have used belongs to you.</li>
</ul>
<h3>Read widely</h3>
<p>Growth doesn't come from serious books alone. A novel lets you live in another person's head for a while, and a history book makes the news look different. Take turns between what you need for your work and what you simply want. Paper, screen and audio are all fine. Many people understand long and difficult texts a little better on paper, so print those out if they matter. For a story on a long walk, nothing is better than a good voice.</p>
`,
}
