/*
 * Holds the article on working in timed rounds as one constant object, with its description in
 * short strings and its text as HTML. Nothing here runs a timer or reads a setting. The minutes in
 * the text are prose, and a change of any timer elsewhere doesn't reach them.
 */
import type { Article } from '../article.ts'

/**
 * The steps are an ordered list, so their numbers come from the markup, and a step that is moved
 * or added renumbers the others. Their order carries the meaning. Twenty-five minutes appears in
 * the summary, in the second step and in the last section, so change these together. With the
 * lengths given, four rounds and the three short breaks between them take 4 × 25 + 3 × 5 = 115
 * minutes before the longer break.
 */
export const pomodoro: Article = {
  id: 5,
  title: 'The Pomodoro Technique',
  summary:
    'Work for twenty-five minutes, then rest for five. A kitchen timer is all it takes to get started.',
  category: 'Technique',
  readTime: '5 min read',
  content: `
<h3>A timer shaped like a tomato</h3>
<p>In the late nineteen eighties a student in Italy found it hard to study. He took a kitchen timer in the shape of a tomato and made a bet with himself: could he truly work for ten minutes? The method that grew out of it still carries the Italian word for tomato. Its idea is modest. You don't promise to finish the task. You only promise to stay with it until the bell rings.</p>
<h3>How it works</h3>
<ol>
  <li>Choose one task and write it down.</li>
  <li>Set the timer to twenty-five minutes and work on nothing else.</li>
  <li>When it rings, make a mark on paper and stop, even in the middle of a sentence.</li>
  <li>Rest for five minutes. Stand up, look out of the window, fetch some water.</li>
  <li>After four rounds, take a longer break of fifteen to thirty minutes.</li>
</ol>
<h3>What to do when something comes up</h3>
<p>Many interruptions come from inside. You remember a bill, or wonder about the weather. Write it down and carry on. When a person interrupts you, ask whether it can wait until the end of the round. Often it can, because you never have to ask for more than a few minutes. If it really can't wait, stop the timer without regret and begin a fresh round later.</p>
<h3>Make it fit your work</h3>
<p>There is nothing special about the number twenty-five. If you write or program and hate to stop just as things begin to flow, try fifty minutes and a break of ten. If a task scares you, try ten minutes. What helps is the fixed end, which makes it easier to begin, and the break, which you would otherwise skip. After a week, look at your marks. They show how many rounds your tasks really take, and that makes your next plan more honest.</p>
`,
}
