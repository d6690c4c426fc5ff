/*
 * Offers the article on turning down requests as constant data: short strings that describe it and
 * an HTML string to read. There is no logic, so a change here is a change of wording or markup.
 * Tags have to be closed by hand, because to the compiler the body is just a string.
 */
import type { Article } from '../article.ts'

/**
 * Two counts in the body are written out and must agree with what follows them. The heading that
 * speaks of three ways stands above a list of three items, and the sentence that announces two
 * questions is followed by two. The sample replies use double quotes, which need no escape inside
 * the template literal. The last section has two paragraphs where the others have one paragraph or
 * a list, so the layout can't count on one block under a heading.
 */
export const sayingNo: Article = {
  id: 8,
  title: 'The Art of Saying No',
  summary:
    'Every yes takes time from something else. You can turn a request down and still be kind and clear.',
  category: 'Mindset',
  readTime: '5 min read',
  content: `
<h3>Why it feels so hard</h3>
<p>Most of us want to be helpful, and we expect a no to hurt more than it does. In several studies, people who turned down an invitation thought that the other person would be far more upset than that person truly was. Meanwhile, the cost of a yes is easy to overlook, because it comes later. It is the evening you don't spend with your family, or the work you do in a hurry because there was too much of it.</p>
<h3>Give yourself time to decide</h3>
<p>You rarely have to answer at once. "Let me look at my week and tell you tomorrow" is a full and polite reply. Then ask yourself two questions. Would I still say yes if this were tomorrow morning? And what would I give up for it? A task that is months away looks small, and it will not be small when it arrives.</p>
<h3>Three ways to say it</h3>
<ul>
  <li><strong>The plain no:</strong> "Thank you for asking. I can't take this on." A short reason is fine, but you don't owe a long one. Long reasons invite a debate.</li>
  <li><strong>The no with a door:</strong> "I can't do the whole report, but I can read your draft on Thursday." Offer this only if you mean it.</li>
  <li><strong>The no with a choice:</strong> When the request comes from your manager, show what is already on your list. "I can start this today if the budget moves to next week. Which one matters more?"</li>
</ul>
<h3>After you have said it</h3>
<p>A little guilt often follows, even when the answer was right. It is a habit, and no proof that you did something wrong. Don't take the no back because of it. Notice instead what the free hour gives you. And remember how you felt when someone gave you a clear no in good time: you probably made another plan and thought no less of them.</p>
<p>It gets easier with practice, so begin where little is at stake: an extra newsletter, a second helping, a call at lunchtime. And if one person punishes every no you say, the problem is not your wording. Talk it over with someone you trust.</p>
`,
}
