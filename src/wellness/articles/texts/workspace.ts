/*
 * Describes how to arrange a desk, as one article object whose body is HTML with four headed
 * paragraphs. The module has no functions and no state, and its one import is a type, so it can be
 * loaded in any order with the others.
 */
import type { Article } from '../article.ts'

/**
 * The content begins and ends with a line break, because the backticks stand on lines of their
 * own. Between HTML blocks such white space doesn't show, but code that measures or compares the
 * string will meet it. The text is read as markup, so a literal ampersand or less-than sign has to
 * be written as an entity. The advice on screen height and on side light depends on where the
 * reader sits, so keep the reasons next to the instructions.
 */
export const workspace: Article = {
  id: 15,
  title: 'Designing Your Workspace',
  summary:
    'Your desk shapes how you work more than you think. Arrange light, height and order so that they help you.',
  category: 'Lifestyle',
  readTime: '6 min read',
  content: `
<h3>Let it fit your body</h3>
<p>Start with the chair. Your feet rest flat on the floor or on a box, your back touches the backrest, and your elbows hang beside you at about the height of the table. Put the screen an arm's length away, with its upper edge at the height of your eyes or a little below. If you look at a laptop all day, raise it and add a keyboard. But no position is good for eight hours. The next one is always the best one, so change it often.</p>
<h3>Make friends with the light</h3>
<p>Daylight makes a room pleasant to be in, so take the place near the window if you can. Turn the desk so that the light comes from the side. With the window behind you, the screen will reflect it, and with the window in front of you, your eyes have to fight against it. In the evening, light the room as well as the desk. A bright screen in a dark room is tiring to look at, and a small warm lamp is often all it takes.</p>
<h3>Quiet for the ears and the eyes</h3>
<p>Of all the sounds in an office, words that we can understand are the hardest to ignore. A closed door helps, and so do headphones or a steady sound such as rain. The eyes have their own kind of noise. Keep on the desk what you need for the task in front of you, and give everything else a drawer or a box. It needn't be perfect. Some people think well among piles of paper, as long as the piles are their own.</p>
<h3>Make it yours</h3>
<p>Add one or two things that you like to look at: a plant, a photograph, a stone from a beach. A plant will not clean the air in any way you could measure, but many people feel better with something green in view. End the day with two minutes of tidying. Bring the cups to the kitchen, put the pens away and lay out what you need first thing tomorrow. You will sit down to a clear invitation to begin.</p>
`,
}
