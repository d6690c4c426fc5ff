import { quotedTitle } from '@/dates/dates.ts'

export function habitNudgeTexts(count: number): readonly string[] {
  const habits = count === 1 ? 'habit' : 'habits'
  return [
    `${count} ${habits} left today. The tiny version counts.`,
    `${count} ${habits} ${count === 1 ? 'is' : 'are'} still open today. Two minutes is enough.`,
    `${count} ${habits} to go. Pick the easiest one first.`,
    `A small step on ${count === 1 ? 'your open habit' : `any of your ${count} open habits`} keeps the chain alive.`,
    `${count} left today. Showing up matters more than doing it perfectly.`,
  ]
}

export function focusNudgeTexts(title: string): readonly string[] {
  const task = quotedTitle(title)
  return [
    `${task} is still on today's list. Ten minutes on it?`,
    `${task} is waiting when you're ready. A short session is enough.`,
    `One calm session on ${task} would move today forward.`,
    `${task} is next on your focus list. Start small.`,
    `Whenever you have a quiet moment, ${task} is ready for you.`,
  ]
}

export function goalNudgeTexts(title: string): readonly string[] {
  const goal = quotedTitle(title)
  return [
    `A quick look at ${goal} keeps it close.`,
    `${goal} is still active. One small next step is plenty.`,
    `When you have a minute, check in on ${goal}.`,
    `What is the next small step for ${goal}?`,
    `${goal} could use a moment of your attention today.`,
  ]
}
