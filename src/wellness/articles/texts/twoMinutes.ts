/*
 * Exports the article about doing very small tasks at once, as an object with descriptive strings
 * and an HTML body. The text is complete in itself and calls on no other module at run time.
 */
import type { Article } from '../article.ts'

/**
 * The limit of two minutes is the thread through title, summary, headings and paragraphs, as a
 * digit in the title and as a word elsewhere, so a search for one spelling misses the other. The
 * last section limits the rule during deep work. Without it, the advice to act at once would
 * invite the very interruptions it warns of.
 */
export const twoMinutes: Article = {
  id: 11,
  title: 'The 2-Minute Rule',
  summary:
    'If it takes less than two minutes, do it now. Small things stop piling up, and big ones get easier to start.',
  category: 'Technique',
  readTime: '3 min read',
  content: `
<h3>The rule</h3>
<p>When you come across a task that you can finish in two minutes, do it at once. Writing it down, keeping it in mind and finding it again would cost more than the task itself. One answered question or one washed pan is nothing much. Twenty of them, left for later, feel like a mountain.</p>
<h3>Good two-minute tasks</h3>
<ul>
  <li>Answer a message that needs only one line.</li>
  <li>Put the dishes away while the kettle boils.</li>
  <li>Book the appointment that you have been thinking about all week.</li>
  <li>Hang up your coat, and put the keys where you will look for them.</li>
</ul>
<h3>Use it to begin something big</h3>
<p>The rule has a second side. Shrink a large task until its first step fits into two minutes: open the file and write one sentence, put on your running shoes, read a single page. You are free to stop after that. Often you will go on, because the hardest part was to begin.</p>
<h3>Know when not to use it</h3>
<p>While you are deep in your work, a two-minute task is simply an interruption. Write it down and go on. Keep a short time for small things instead, perhaps before lunch and at the end of the day. And be honest about the two minutes. If the task grows in your hands, put it on your list and give it a proper place.</p>
`,
}
