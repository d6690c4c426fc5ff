/*
 * Supplies the article on movement as static data, built from four headings with a paragraph each.
 * It begins with the effect of a single walk, widens to health over the years, and then returns to
 * the working day and to a careful start.
 */
import type { Article } from '../article.ts'

/**
 * The summary is in double quotes because it contains the apostrophe of "can't", which would end a
 * single-quoted string. The weekly aim of two and a half hours is 150 minutes, for example five
 * walks of thirty. The later line that even five minutes count does not replace that aim; it
 * follows from the remark that the first small step brings the largest gain. The warning signs
 * that call for stopping at once are in the last paragraph.
 */
export const exercise: Article = {
  id: 14,
  title: 'Exercise as a Productivity Tool',
  summary:
    "A short walk can do what another coffee can't. Moving your body clears the head, today and in the long run.",
  category: 'Health',
  readTime: '6 min read',
  content: `
<h3>What one walk can do</h3>
<p>You don't have to wait months to feel the good of exercise. After a single brisk walk or a short ride, most people are in a better mood, and many find it a little easier to concentrate for a while. The effect is modest, but it arrives on the same day and it is free. So when you have been staring at the same paragraph for ten minutes, going round the block is not avoiding the work. It is often the shortest way back to it.</p>
<h3>What it does over the years</h3>
<p>Regular movement can help you sleep and ease worry and low mood, and it lowers the risk of heart disease, stroke and diabetes. Health authorities advise adults to aim for at least two and a half hours of moderate movement a week, and to train their muscles on two days. Moderate means that you can still talk but would not want to sing. If that sounds far away, begin below it. The step from nothing to a little brings the largest gain.</p>
<h3>Fit it into a working day</h3>
<p>Use what is already there. Walk while you are on the phone, take the stairs, get off one stop early. Put a short walk after lunch, when attention is low anyway. Two or three times a week, do something that makes your muscles work: squats beside the desk, push-ups against the wall, carrying the shopping home. Ten minutes count, and so do five. The best exercise is the one you like well enough to do again on Thursday.</p>
<h3>Start gently</h3>
<p>Do less than you could in the first weeks, and add a little at a time. Sore muscles are normal for a day or two, but sharp pain is a reason to stop. If you have a heart condition, a long illness or an injury, if you are pregnant or if you have not moved much for years, ask a doctor how to begin. And if you feel pressure in the chest, faint or unusually short of breath while you exercise, stop and get medical help at once.</p>
`,
}
