/*
 * Defines the article on working from home as a single object that other modules can import by
 * name. The body is one HTML string made of headings and paragraphs, without lists. As a module is
 * evaluated once, its importers share this same object, and a change made to it in one place would
 * show in the others.
 */
import type { Article } from '../article.ts'

/**
 * The summary promises five habits, and the body has five h3 sections to match: the edges of the
 * day, movement, the place to sit, meals, and company. Add or remove a section and the number in
 * the summary has to change with it, since nothing counts them. The reading time is typed in by
 * hand as well and doesn't follow the length of the text. Title and summary are single-quoted
 * strings, so an apostrophe there would need a backslash, unlike in the content.
 */
export const remoteWork: Article = {
  id: 6,
  title: 'Healthy Habits for Remote Workers',
  summary:
    'Working from home saves the commute and blurs the day. Five simple habits give it back its shape.',
  category: 'Health',
  readTime: '6 min read',
  content: `
<h3>Begin and end on purpose</h3>
<p>Without a journey to work, the day has no edges. Make your own. Walk around the block before you sit down, or change out of the clothes you slept in. At the end of the day, write down the first task for tomorrow, close the laptop and put it out of sight. It may feel silly for a week. After that, it is the moment when your evening begins, and the people you live with will know it too.</p>
<h3>Move more than you think you need</h3>
<p>At home the kitchen is ten steps away, and a whole morning can pass in one chair. Your body likes a change more than it likes any perfect posture. Stand up at least once an hour, take phone calls on your feet, and go outside once before dark. If you can, walk where the bus used to take you. Twenty minutes of brisk walking on most days does a great deal for your heart, your mood and your sleep.</p>
<h3>Set up a place that is kind to you</h3>
<p>You don't need a separate room. You need a chair that holds your back, a screen at about the height of your eyes and a table where your elbows can rest. If you use a laptop for hours, raise it on a few books and add a keyboard and a mouse. Sit near a window, with the light coming from the side. If your neck or your wrists hurt for more than a week or two, change something, and ask for advice if the pain stays.</p>
<h3>Eat away from the desk</h3>
<p>Lunch is a break only if you leave your work behind. Eat at another table, or on the balcony, and let the messages wait for half an hour. Cook a little more in the evening so that there is something good in the fridge when you are hungry and in a hurry. Fruit or nuts within reach help as well. It is easier to choose well when the good thing is close at hand.</p>
<h3>Stay in touch with people</h3>
<p>Chat is quick, but it is a thin kind of company. Call a colleague now and then without an agenda, the way you would have met at the coffee machine. Work from a library or a friend's table once in a while. Tell your team when you are free and when you are not, and believe them when they do the same. If you feel lonely for weeks, say so to someone you trust. It is one of the most common troubles of working alone, and it can change.</p>
`,
}
