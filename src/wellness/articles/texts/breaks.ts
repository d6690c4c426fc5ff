/*
 * Supplies the article about pauses during work as static data. The text goes from why attention
 * fades, to what a pause should be like, to when it should come, and each part is one heading with
 * one paragraph.
 */
import type { Article } from '../article.ts'

/**
 * The markup is an ordinary string to the compiler, so an unclosed tag would pass the type check.
 * The summary promises only that short breaks keep you fresh, which matches the first section:
 * pauses of ten minutes or less gave people more energy, while better work was less certain. A
 * stronger summary would claim more than the text does. The last section suggests a few minutes in
 * every hour but leaves the decision to the reader, so the rhythm is not a fixed rule.
 */
export const breaks: Article = {
  id: 16,
  title: 'The Science of Breaks',
  summary:
    'Rest is a part of the work, not a reward for it. Short breaks at the right time keep you fresh until evening.',
  category: 'Technique',
  readTime: '5 min read',
  content: `
<h3>Why we get tired</h3>
<p>Attention wears down with use. After a long stretch at one task you read more slowly, make more mistakes and begin to look for anything else to do. Coming back from a pause, you see the task with new eyes, and sometimes the answer that you were chasing is simply there. When researchers put many studies of short breaks together, they found that pauses of ten minutes or less gave people more energy and left them less worn out. Whether the work itself got better was less certain. After very demanding tasks a few minutes may not be enough, and you will need a longer rest. So a short break keeps a good hour going, but it can't repair a day that is simply too full.</p>
<h3>What makes a good break</h3>
<p>A good break is different from the work it interrupts. If you have been sitting, stand up. If you have been reading, let your eyes rest on something far away. We blink less when we look at a screen, and a look out of the window gives dry eyes a chance to recover. If you have been alone, talk to someone, and if you have been in meetings all morning, find a quiet bench. The phone is a poor choice for most of us. It asks for the same eyes and the same kind of attention, and it seldom lets go after five minutes. Fresh air, a little movement or a cup of tea that you drink and do nothing else will leave you more rested.</p>
<h3>When to take one</h3>
<p>Take it before you need it. Once you are worn out, a break has a lot to repair, and you are more likely to skip it. A few minutes in every hour is a fair rhythm for most desk work, with a real lunch in the middle of the day. Look for natural ends, such as a finished paragraph or a call that is over, since stopping there is easy. If you have to stop halfway, write down your next step in a few words, and you will find your way back quickly. And when the work is flowing, let it flow a little longer. The clock is there to remind you, and you are the one who decides.</p>
`,
}
