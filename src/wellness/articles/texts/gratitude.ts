/*
 * Supplies the article about noticing good things as a plain constant. It explains why they are
 * overlooked, states how much can be expected from writing them down, and then gives the practice,
 * first on paper and then towards another person.
 */
import type { Article } from '../article.ts'

/**
 * Two promises in the summary are kept by the text. "A minute of thanks" agrees with the second
 * section, where the practice takes one minute, and "without pretending" with the last one, where
 * a bad day may stay a bad day. The effect is called small and no replacement for treatment, so
 * new wording should not promise more.
 */
export const gratitude: Article = {
  id: 20,
  title: 'Gratitude and Happiness',
  summary:
    'Good things are easy to overlook on a busy day. A minute of thanks helps you see them, without pretending.',
  category: 'Mindset',
  readTime: '5 min read',
  content: `
<h3>Why we miss the good</h3>
<p>One rude message can outweigh ten kind ones. Our minds give trouble more weight than good news, and they soon get used to what is pleasant. The warm flat, the friend who always calls, the knee that no longer hurts: after a while we stop seeing them. Gratitude means looking again. It doesn't deny that something is wrong. It only makes sure that the rest of the picture is there as well.</p>
<h3>What it can do</h3>
<p>In many studies, people who regularly wrote down what they were thankful for felt a little happier and more satisfied afterwards than those who didn't. The effect is small, and it does not replace treatment for depression or anxiety. But it takes one minute, it costs nothing, and it often does some good to the people around you, because sooner or later you will tell them.</p>
<h3>How to do it well</h3>
<p>Be exact. "My family" soon becomes an empty phrase, while "my son saved me the last piece of cake" brings back the moment. Ask why it happened, and who had a part in it. Small things are welcome: dry socks, a seat on the train, a joke that worked. If writing every day begins to feel like homework, do it once or twice a week. It should stay a pleasure.</p>
<h3>Say it out loud</h3>
<p>Think of someone who helped you and was never properly thanked. Write them a few lines about what they did and what it has meant to you, and read it to them if you can. People who write such letters often fear that it will be awkward, and those who receive them are mostly just glad. On days when there is nothing to be thankful for, leave it. You are allowed to have a bad day, and you don't have to find the good in it.</p>
`,
}
