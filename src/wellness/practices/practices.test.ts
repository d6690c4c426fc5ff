import { expect, it } from 'vitest'
import { iconForEmoji } from '@/ui/icons/emoji.ts'
import { elapsedSeconds, startRun, tickRun, timedItems } from '../player/practiceRun.ts'
import { practiceIds, practiceOf, practiceSeconds, wellnessPractices } from './practices.ts'

const all = practiceIds.map((id) => wellnessPractices[id])

it('lasts as long as its parts', () => {
  expect(all.map(practiceSeconds)).toEqual([54, 96, 76, 105, 115, 120, 60, 45, 120])
})

it('has a picture for every emoji', () => {
  const emoji = all.flatMap((practice) => [practice, ...('steps' in practice ? practice.steps : [])])
  expect(emoji.filter((entry) => !iconForEmoji(entry.emoji))).toEqual([])
})

it('finds a practice by its id and by nothing else', () => {
  expect(practiceOf('478')).toBe(wellnessPractices['478'])
  expect(['nap', 'constructor', '', null].map(practiceOf)).toEqual([null, null, null, null])
})

it('counts box breathing down in 96 ticks, four to each of its 24 parts', () => {
  const items = timedItems(wellnessPractices.box)
  let run = startRun(items)
  const counts: number[] = []
  while (!run.isFinished) {
    expect(elapsedSeconds(items, run)).toBe(counts.length)
    counts.push(run.left)
    run = tickRun(items, run)
  }
  expect(counts).toEqual(Array.from({ length: 24 }, () => [4, 3, 2, 1]).flat())
  expect(items.map(({ cycle }) => cycle).slice(3, 5)).toEqual([1, 2])
  expect([elapsedSeconds(items, run), tickRun(items, run)]).toEqual([96, run])
})
