/*
 * Contains the article on sleep in one exported object, with the descriptive fields apart from the
 * HTML body. The body moves from what sleep does, through how much is needed and a list of habits,
 * to the point where habits are not enough. It is fixed text and takes nothing from the reader's
 * own answers or settings.
 */
import type { Article } from '../article.ts'

/**
 * The statements about health are worded with care: most adults, can disturb, in one small study.
 * Keep such limits when you shorten a sentence, or it will claim more than before. The closing
 * advice to talk to a doctor names its signs, so it should stay when the section is edited.
 * Neither the heading nor the summary gives a number for the habits, so an item can be added
 * without touching them. For the caffeine item, six hours before a bedtime of eleven is five in
 * the afternoon, which is why lunch is suggested as the limit.
 */
export const sleep: Article = {
  id: 3,
  title: 'Sleep: The Foundation of Focus',
  summary:
    'A clear head begins the night before. Learn what sleep does for you, and which small changes help most.',
  category: 'Health',
  readTime: '7 min read',
  content: `
<h3>What happens at night</h3>
<p>While you sleep, your brain goes on working. It strengthens some of what you learned during the day, lets other things fade and gets you ready to learn again. After a short night, attention slips first: you read more slowly, miss small things and lose patience sooner. Worse, people who sleep too little for many nights often stop noticing how much it slows them down.</p>
<h3>How much is enough</h3>
<p>Most adults need at least seven hours, and some need eight or nine. The best test is your own day. If you wake up without much trouble and stay alert through a dull afternoon, you are probably getting what you need. If you sleep much longer on free days than on working days, you are probably not.</p>
<h3>Habits that help</h3>
<ul>
  <li><strong>Keep one time for getting up:</strong> A steady morning keeps your body clock steady, and sleepiness then comes at a steady hour too. Try to stay close to it at weekends.</li>
  <li><strong>Get light in the morning:</strong> Daylight soon after waking tells your body that the day has begun, and makes it easier to feel sleepy at night.</li>
  <li><strong>Stop coffee early:</strong> Caffeine can disturb sleep even when you drink it six hours before bed. Try making lunch your last call.</li>
  <li><strong>Cool, dark and quiet:</strong> Most people sleep best in a slightly cool room. Thick curtains or a sleep mask help, and so do earplugs.</li>
  <li><strong>Make the last hour dull:</strong> Dim the lights, put work away and do something that you don't mind leaving. A paper book is good at this.</li>
  <li><strong>Write tomorrow down:</strong> A short list of what is left to do lets your head put it aside. In one small study, people who wrote such a list fell asleep sooner.</li>
  <li><strong>Go easy on alcohol:</strong> It can make you drowsy, but the sleep that follows is lighter and more broken.</li>
</ul>
<h3>When sleep won't come</h3>
<p>If you lie awake and begin to worry about it, get up. Sit somewhere with low light, do something quiet and go back to bed when you feel sleepy. One bad night does little harm, and you don't have to make up for it. If you sleep badly on most nights for several weeks, if you snore loudly and gasp for air, or if you often nod off during the day, talk to a doctor. These problems are common and can be treated, often without pills.</p>
`,
}
