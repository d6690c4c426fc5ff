/*
 * Holds the article about exhaustion from work as one typed constant. It moves from recognising
 * the state, through relief and causes, to medical help, so the most urgent advice stands at the
 * end of the text.
 */
import type { Article } from '../article.ts'

/**
 * The first section announces three sides of burnout and then gives them in three sentences:
 * drained, distant, and feeling that nothing makes a difference. Adding or removing one means
 * changing the number too. The closing paragraph names no telephone number, only the local
 * emergency number or a crisis line, so it holds in whatever country it is read. Its advice to see
 * a doctor after a few weeks goes with the opening, which sets a single bad day apart from a state
 * that lasts.
 */
export const burnout: Article = {
  id: 10,
  title: 'Overcoming Burnout',
  summary:
    'Burnout is more than a hard week. Learn to see it early, take the load off and find the help you need.',
  category: 'Health',
  readTime: '7 min read',
  content: `
<h3>What burnout is</h3>
<p>Burnout comes from stress at work that has lasted too long without relief. It has three sides. You feel drained, and a weekend doesn't change it. You grow distant or bitter about work that you used to care about. And you feel that nothing you do makes a difference. Everyone knows a day like this. When it goes on for weeks, take it seriously. It is no sign of weakness, and it often happens to people who cared a great deal.</p>
<h3>What you can do now</h3>
<ul>
  <li><strong>Take something off:</strong> Look for one duty that can stop, wait or go to someone else this month. Rest helps little while the load stays the same.</li>
  <li><strong>Protect real rest:</strong> Fixed hours, proper meals, enough sleep and one free day without messages. Choose rest that asks nothing of you, such as a slow walk or an afternoon with an old friend.</li>
  <li><strong>Tell someone:</strong> Speak with your manager about the load, the hours or the unclear goals. Bring one concrete wish. If that door is closed, try a colleague you trust, or the company doctor if there is one.</li>
</ul>
<h3>Look at the causes</h3>
<p>Burnout is rarely solved by a better morning routine. It grows where there is too much work, too little say in how it is done, too little thanks, unfair treatment or a constant conflict with your own values. Write down which of these fit your job. Some can be changed with a good talk, and some can't. Then a different role, or another employer, may be the healthy answer. You don't have to decide that while you are exhausted.</p>
<h3>When to get help</h3>
<p>See a doctor if you have felt this way for more than a few weeks, if you can't sleep, or if you no longer enjoy anything, even away from work. Burnout and depression can look alike, and other illnesses can also make you tired, so it is worth finding out. Help works, and you don't have to earn it by getting worse first. If you ever think about harming yourself, don't stay alone with it. Call your local emergency number or a crisis line right away.</p>
`,
}
