/*
 * Supplies the longest piece of advice on concentration as a single constant: reasons first, then
 * obstacles, then how to set up a protected block of time, and finally a plan for the week. The
 * annotation makes the compiler check that the fields fit `Article`, but the markup inside the
 * string is not checked.
 */
import type { Article } from '../article.ts'

/**
 * The text is a template literal, so the straight quotes in "Work on the report" and the
 * apostrophes need no escape, while a backtick or a dollar sign followed by an opening brace
 * would. The last list is an `ol` because its steps depend on their order: reserve the block, use
 * it, stop on time, then rest and decide about a second one. The other two are `ul`, since their
 * items stand side by side. The summary speaks of an hour, but the first step asks for forty-five
 * minutes, in keeping with its heading about starting small.
 */
export const deepWork: Article = {
  id: 1,
  title: 'The Power of Deep Work',
  summary:
    'Hard things need an hour that belongs to them alone. Here is how to make that hour, and how to protect it.',
  category: 'Focus',
  readTime: '8 min read',
  content: `
<h3>Why deep work pays</h3>
<p>Deep work means giving one demanding task your whole attention: no messages, no feeds, no quick look at something else. Every switch leaves a trace. Part of your mind stays with the thing you just left, and the new task gets what remains. Give a task an hour of its own, and far more of that hour will reach the work itself.</p>
<p>This is where drafts get written, plans come together and hard ideas finally begin to make sense. Few people can keep it up all day, and nobody has to. One good block on most working days is enough to move forward the thing that matters most to you.</p>
<h3>What gets in the way of good focus</h3>
<ul>
  <li><strong>Alerts:</strong> Even a message that you never open can pull your thoughts away from what you were doing.</li>
  <li><strong>Vague tasks:</strong> "Work on the report" gives your mind nothing to hold. "Write the first page of the summary" does.</li>
  <li><strong>Open doors:</strong> A second screen, an open inbox or a phone within reach each ask a small question all day long. Saying no to it again and again is tiring.</li>
</ul>
<h3>Build a block that holds</h3>
<ul>
  <li><strong>Choose the time:</strong> Pick the hours when you are usually most awake. For many people that is the morning, but your own days are the better guide.</li>
  <li><strong>Choose one result:</strong> Write down what will exist at the end of the block that does not exist now. One line is enough.</li>
  <li><strong>Clear the desk:</strong> Close what you don't need, put the phone in another room and tell people when you will be back. An end time makes it easier for them to wait.</li>
  <li><strong>Begin the same way:</strong> The same chair, the same tea or the same music tells your mind what comes next. After a few weeks, starting takes less effort.</li>
</ul>
<h3>When your mind wanders</h3>
<p>It will, and that is not a failure. Keep a sheet of paper beside you. When a stray thought arrives, write it down in three words and return to the sentence or the number you were working on. The thought is safe, and you can look at it later. If you are stuck and not distracted, stay with the problem a little longer before you reach for something easier. The first minutes of a hard task often feel the worst, and they pass.</p>
<h3>Start small this week</h3>
<ol>
  <li>Put one block of forty-five minutes in your calendar for tomorrow and treat it like a meeting with someone you respect.</li>
  <li>Use it for the task that you keep moving to the next day.</li>
  <li>Stop when the time is over, even if it went well. Write one line about where to pick it up again.</li>
  <li>Take a real break, away from the screen. Then decide whether there is room for a second block or whether one was enough for today.</li>
</ol>
`,
}
