/*
 * Provides the article on using fewer apps with more purpose. It first gives a test for what to
 * keep, then explains the pull of feeds and alerts, and only then turns to practical changes and
 * what to do with the time they free.
 */
import type { Article } from '../article.ts'

/**
 * The heading "Three changes that last" counts the items of the list below it, so a fourth item
 * would make the heading wrong. The items rest on the section before, which says not to count on
 * willpower: each one alters what is within sight or reach. The last paragraph depends on them in
 * turn, because its two-week trial ends by bringing back the apps that were truly missed.
 */
export const digitalMinimalism: Article = {
  id: 4,
  title: 'Digital Minimalism',
  summary:
    'Keep the tools that serve you and quiet the rest. Your phone can be useful without running your day.',
  category: 'Lifestyle',
  readTime: '9 min read',
  content: `
<h3>Begin with what matters</h3>
<p>Digital minimalism is not about giving up technology. It is about choosing it. Ask of every app what it does for something you care about: the people you love, your work, your health, your curiosity. A map that gets you there and a chat with your sister pass easily. A feed that you open because your thumb knows the way may not. You don't need to defend your choices to anyone, and yours can look quite different from your friend's.</p>
<h3>Why it is so hard to stop</h3>
<p>Many apps are built to be opened often. There is always one more post, and now and then it is a very good one. Rewards that come at unpredictable moments are hard to leave alone, and this is one reason why we check again so soon. Alerts add to it. In experiments, the buzz of a phone was enough to make people do worse at a task, even when they didn't pick it up. So don't count on willpower. Change what is in front of you.</p>
<h3>Three changes that last</h3>
<ul>
  <li><strong>Let only people through:</strong> Turn off every alert that was not sent by a person who is waiting for you. News, offers and reminders to come back can wait until you look for them.</li>
  <li><strong>Tidy the first screen:</strong> Keep a handful of tools there, such as the calendar, maps and the camera. Move everything with an endless feed into a folder on the last page, or use it only on a computer.</li>
  <li><strong>Give the phone a place:</strong> A shelf by the door, or a drawer during work. Charge it outside the bedroom, and let a plain alarm clock wake you.</li>
</ul>
<h3>Fill the space with something good</h3>
<p>Less screen time leaves a gap, and a gap fills itself with the old habit unless something better is close by. Put the book on the sofa, the guitar on its stand and the running shoes near the door. Plan a call or a walk with a friend for the hour in which you scroll the most. Try it for two weeks and then look back. Bring back the apps that you truly missed, give them a time of day, and let the others go.</p>
`,
}
