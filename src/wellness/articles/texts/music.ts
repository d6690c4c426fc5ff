/*
 * Supplies one article on working with music as a plain object: a few short text fields for
 * describing it, and a body written as HTML. It computes nothing and keeps no state. The import
 * brings in a type that is gone at run time, so loading this module does no more than build the
 * object.
 */
import type { Article } from '../article.ts'

/**
 * The title stands in its own field and the body starts at h3, so the title isn't written again
 * inside the content. The four sections are a heading with one paragraph under it. The content is
 * a template literal: quotes and apostrophes can stand as they are, but a backtick would end the
 * string, and a dollar sign before an opening brace would start an expression.
 */
export const music: Article = {
  id: 18,
  title: 'Music for Concentration',
  summary:
    'Music can carry you through dull work and get in the way of hard work. Here is how to find what helps you.',
  category: 'Technique',
  readTime: '4 min read',
  content: `
<h3>Does music help?</h3>
<p>It depends on the task and on you. With simple or repeated work, music you like can lift your mood and make the time pass more easily. When you read, write or learn by heart it can get in the way, above all when someone is singing. Words in your ears compete with the words on the page. And no, classical music does not make anyone cleverer. The small gain that was once measured comes from feeling awake and in good spirits.</p>
<h3>What to choose</h3>
<p>For work with words, take music without words. Steady, calm pieces with few surprises are easy to forget, and that is what you want from them. Pieces that you already know well ask for less attention than new ones. If music of any kind distracts you, try rain, the sea or soft noise. They cover the voices from the next room, and there is nothing in them to follow.</p>
<h3>Make it a signal</h3>
<p>Use the same playlist each time you begin to work, and only then. After a while, the first notes will tell you that it is time to start, much as the smell of coffee does in the morning. Choose the music before you start the timer. Looking for the perfect song is one of the most pleasant ways of not working.</p>
<h3>Look after your ears</h3>
<p>Keep it so low that you could still hear someone speak to you. Loud sound over many hours can damage your hearing for good, and you don't notice it while it happens. If the room is noisy, headphones that close well are better than more volume. Take them off now and then. Silence is a fine background too, and for the hardest tasks it is often the best one.</p>
`,
}
