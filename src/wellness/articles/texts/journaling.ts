/*
 * Supplies the article on keeping a diary as static data. The reasons come first, then a list of
 * ways to try it, then advice on keeping the habit light and on what to do when writing hurts.
 */
import type { Article } from '../article.ts'

/**
 * The heading "Four ways to begin" states the number of list items, so the two have to change
 * together. The benefit is described as small on average and not felt by everyone, which is why
 * the section ends with an invitation to try it. Sadness after writing is given a limit of an hour
 * or two; beyond that the text sends the reader to a lighter subject and to another person.
 */
export const journaling: Article = {
  id: 13,
  title: 'The Benefits of Journaling',
  summary:
    'A few honest lines can quiet a busy head. You need no talent for it, only a pen and five minutes.',
  category: 'Mindset',
  readTime: '5 min read',
  content: `
<h3>Why writing helps</h3>
<p>A worry in your head goes round in circles. On paper it has to become a sentence, and a sentence has an end. Many people find that a problem looks smaller, or at least clearer, once it is written down. Research supports this with some care. Writing openly about difficult events has helped people in many studies, but the effect is small on average, and not everyone feels it. It costs little to find out whether you do.</p>
<h3>Four ways to begin</h3>
<ul>
  <li><strong>Three lines in the evening:</strong> What happened, how it felt and what you want to remember. That is a full entry.</li>
  <li><strong>The worry page:</strong> Write down everything that is on your mind, without order. Then mark the one thing that you can do something about tomorrow.</li>
  <li><strong>A letter you won't send:</strong> Tell someone what you could never say. Keep it or tear it up.</li>
  <li><strong>A question:</strong> What gave me energy today? What would I do differently? One question is enough for one day.</li>
</ul>
<h3>Keep it easy and safe</h3>
<p>Put the notebook where you sit in the evening, and stop while you still enjoy it. Spelling doesn't matter, and nobody will grade you. If you miss a week, simply go on with today. Be gentle with painful memories. It is normal to feel a little sad right after writing about them, and it should pass within an hour or two. If it doesn't, or if you keep turning over the same thoughts, choose a lighter subject and talk to someone. A diary is a good listener, but it can't answer.</p>
`,
}
