/*
 * Provides the article on drinking enough water. It describes what a shortage does, gives signs to
 * go by in place of a fixed amount, and closes with the people for whom the general advice is not
 * enough.
 */
import type { Article } from '../article.ts'

/**
 * The summary says that nobody has to count, so the text gives no daily amount and points to
 * thirst and colour as guides. A fixed target added later would contradict both. The loss of one
 * or two percent is measured against body weight: for someone of 70 kg it is 0.7 to 1.4 kg of
 * water. Thirst as a guide is meant for most healthy adults, and the last section makes the
 * exceptions.
 */
export const hydration: Article = {
  id: 12,
  title: 'Hydration and Cognitive Function',
  summary:
    'Being a little short of water can make you tired and slow. Drinking enough is simple, and nobody has to count.',
  category: 'Health',
  readTime: '4 min read',
  content: `
<h3>What a lack of water does</h3>
<p>More than half of your body is water, and you lose some of it with every breath. When you lose noticeably more than you drink, for example on a hot day or after sport, you may get a headache, feel tired and find it harder to concentrate. Studies see this mostly in people who have lost one or two percent of their weight in water or more. If you already drink enough, another glass will not make you think faster.</p>
<h3>How much is enough</h3>
<p>There is no magic number, and nobody needs exactly eight glasses. Your needs depend on your size, the weather and how much you move, and a good part of your water comes from food. For most healthy adults, thirst is a reliable guide. Pale yellow urine is another good sign, and dark yellow often means that it is time to drink. Tea, milk and coffee count as well.</p>
<h3>Make it easy</h3>
<p>Put a glass or a bottle where you can see it while you work. Drink when you get up, with every meal and whenever you take a break. If plain water bores you, add a slice of lemon or a few leaves of mint. Walking to the tap is part of the benefit, because it gets you out of your chair. On hot days and during long exercise, drink before you feel very thirsty.</p>
<h3>When to be careful</h3>
<p>Older people often feel less thirst and do well to drink at fixed times. Too much water in a short time can be dangerous, so there is no point in forcing it down. If you have a heart or kidney disease, or if you take medicine that changes how much water your body keeps, ask your doctor what is right for you. And if you are very thirsty all the time, however much you drink, have it checked.</p>
`,
}
