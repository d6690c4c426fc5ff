/*
 * Holds the article on noticing where attention goes. It first removes the idea that a wandering
 * mind is a fault, then sets modest expectations, and then offers exercises short enough for a
 * desk before it speaks of habit and limits.
 */
import type { Article } from '../article.ts'

/**
 * "Three ways to practise at your desk" counts the list items below it and must follow any change
 * to them. In the first exercise the straight quotes around "thinking" need no escape, because the
 * text stands between backticks. "Tie your minute" in the last section refers back to the one
 * minute of breath, so another length there would have to be carried over. That section also tells
 * readers to stop if sitting quietly makes them feel worse.
 */
export const mindfulness: Article = {
  id: 2,
  title: 'Mindfulness for Productivity',
  summary:
    'Your attention drifts, and you can learn to notice it sooner. A few quiet breaths a day are enough to begin.',
  category: 'Mindfulness',
  readTime: '6 min read',
  content: `
<h3>A mind that wanders is normal</h3>
<p>When researchers asked people at random moments what they were thinking about, the answer was something other than the task at hand almost half of the time. So there is nothing wrong with you when you read a paragraph and remember none of it. Mindfulness is the plain skill of noticing where your attention has gone, without scolding yourself, and leading it back. It doesn't empty the mind, and it doesn't ask you to believe anything.</p>
<h3>What it can do for your work</h3>
<p>Studies of mindfulness courses find modest gains: people tend to feel less stressed, and some do a little better on tests of attention. That is worth having, and it is no magic. What most people notice first is a small pause. A sharp message arrives, and there is a moment between reading it and answering it. In that moment you can choose the better reply, or choose to wait until after lunch.</p>
<h3>Three ways to practise at your desk</h3>
<ul>
  <li><strong>One minute of breath:</strong> Sit comfortably and feel the air come in and go out. When you notice that you are thinking, think "thinking" and go back to the next breath. The going back is the exercise.</li>
  <li><strong>One thing at a time:</strong> Drink your next cup of tea without a screen. Notice its warmth, its smell and the first sip. It is a small rest that you were going to take anyway.</li>
  <li><strong>A pause between tasks:</strong> Before you open the next thing, put both feet on the floor, let your shoulders drop and ask what the next half hour is for.</li>
</ul>
<h3>Keep it light</h3>
<p>Short and regular beats long and rare. Tie your minute to something that already happens each day, such as pouring your first coffee. Some days will feel restless, and those count as well. Sitting quietly doesn't suit everyone, and for some people it brings up hard memories or makes worry worse. If that happens to you, stop, go for a walk instead, and talk to a doctor or a therapist if it stays with you.</p>
`,
}
