/*
 * Holds the article on setting goals. Its four parts form one sequence that a reader can follow:
 * word the goal, break it into a next step, prepare for obstacles, and check on it weekly.
 */
import type { Article } from '../article.ts'

/**
 * One example runs through the text. The goal of five kilometres from the first section returns as
 * finding the shoes in the second and as training at home on a rainy Tuesday in the third, so
 * replacing it in one place would leave the others without their subject. The if-then sentences
 * keep the situation before the action, which is the form the paragraph teaches. The limit of two
 * or three goals at a time appears only at the end.
 */
export const goals: Article = {
  id: 19,
  title: 'Goal Setting That Works',
  summary:
    'A good goal tells you what to do on Monday. Make it clear, plan for trouble and look at it every week.',
  category: 'Mindset',
  readTime: '7 min read',
  content: `
<h3>Say exactly what you want</h3>
<p>"Get fitter" is a wish. "Run five kilometres without a pause by the end of June" is a goal. Many studies have compared the two kinds, and people tend to get further with a goal that is clear and a little demanding than with the advice to do their best. Make sure that it is truly yours. A goal that you chose to please someone else is hard to carry through a wet November. And when you are learning something quite new, aim at practice first, and leave the numbers for later.</p>
<h3>Turn it into steps</h3>
<p>A goal tells you where to go, but you can't do a goal. You can only do the next step. Write down what has to be true halfway, and then the very first thing to do, small enough for this week. Give it a day and a place in your calendar. For running, the first step may be to find the shoes. It sounds too small to matter, and yet it is the difference between a plan and a hope.</p>
<h3>Plan for the bad days</h3>
<p>Something will get in the way, and you can often guess what it will be. Decide now what you will do then, in the form of if and then. If it rains on Tuesday, then I will train at home. If I come home late, then I will do the short version. These little plans look almost childish, but they have been tested many times, and they help. When the moment comes, you don't have to argue with yourself, because the decision has already been made.</p>
<h3>Look at it every week</h3>
<p>People who check their progress are more likely to get there, and it helps to write it down. Take five minutes at the end of the week. What moved? What got in the way? What is the next step? If a goal has stood still for a month, change its size, change its date or let it go. Letting go of a goal that no longer fits is not a failure. It makes room for one that does. Two or three at a time are plenty for most of us.</p>
`,
}
