/*
 * Pins the wording, rounding and thresholds of the goal rules with tables of input and expected
 * output. Times are built around one fixed moment, so results do not depend on the day the tests
 * run. The tables mostly sit on both sides of a limit, which makes a shifted comparison fail at
 * once.
 */
import { describe, expect, it, test } from 'vitest'
import {
  currentPhaseIndex,
  goalActivityText,
  goalHorizonLabel,
  goalPaceForecast,
  goalProgress,
  isGoalQuiet,
  milestoneCountLabel,
  relativeAgo,
} from './goalRules.ts'

/**
 * Late in the evening on purpose for the sums: noon tomorrow is under 15 hours away, yet must
 * count as one whole day.
 */
const now = new Date(2026, 2, 20, 21, 15)
const inDays = (days: number) => new Date(2026, 2, 20 + days, 12).toISOString()

// The pairs 13/14 and 59/60 mark the change from days to weeks to months. Rounding gives 59 / 7 =
// 8.4, so 8 weeks, and 60 / 30.4 = 1.97, so 2 months.
test.each([
  [-1, 'Needs a new date', 'late'],
  [0, 'Target is today', 'soon'],
  [1, '1 day left', 'soon'],
  [13, '13 days left', 'soon'],
  [14, '2 weeks left', 'neutral'],
  [59, '8 weeks left', 'neutral'],
  [60, '2 months left', 'neutral'],
  [365, '12 months left', 'neutral'],
])('a target %i days away reads "%s"', (days, text, tone) => {
  expect(goalHorizonLabel({ deadline: inDays(days) }, now)).toEqual({ text, tone })
})

test('an achieved goal is never late', () => {
  const goal = { status: 'completed', deadline: inDays(-30) }
  expect(goalHorizonLabel(goal, now)).toEqual({ text: 'Achieved', tone: 'done' })
  expect(goalHorizonLabel({ ...goal, achieved_at: inDays(-1) }, now).text).toBe('Achieved Mar 19, 2026')
})

test.each([
  [0, 0, 'No milestones yet'],
  [3, 3, 'All 3 milestones done'],
  [1, 1, '1 milestone done'],
  [2, 4, '2 milestones to go'],
  [3, 4, '1 milestone to go'],
  [0, 1, '1 milestone planned'],
  [1, 3, '1 of 3 milestones done'],
])('%i of %i milestones', (done, total, text) => {
  expect(milestoneCountLabel(done, total)).toBe(text)
})

describe('progress', () => {
  const steps = [1, 0, 0, 0].map((done) => ({ phase_id: 'b', done }))
  it('weighs each milestone the same', () => {
    const phases = [
      { id: 'a', status: 'completed' },
      { id: 'b', status: 'pending' },
    ]
    // Milestone a counts 1 although it has no steps, b counts 1 of 4, and the done step without a
    // milestone is ignored: (1 + 0.25) / 2 = 0.625.
    expect(goalProgress(phases, [...steps, { phase_id: null, done: 1 }])).toBe(0.625)
    expect(currentPhaseIndex(phases)).toBe(1)
  })
  it('is the share of steps without milestones', () => {
    expect(goalProgress([], steps)).toBe(0.25)
    expect(goalProgress([], [])).toBe(0)
    expect(currentPhaseIndex([])).toBe(-1)
  })
})

describe('the pace forecast', () => {
  // Ten days for a quarter of the way make 40 days in all, so each row expects the end 30 days
  // from now. A target in 23 days is 7 days short, the last value that is still on track.
  const start_date = inDays(-10)
  it.each([
    [35, 'on-track'],
    [40, 'ahead'],
    [20, 'behind'],
    [23, 'on-track'],
  ])('with the target in %i days is %s', (days, verdict) => {
    const forecast = goalPaceForecast({ start_date, deadline: inDays(days) }, 0.25, now)
    expect(forecast).toEqual({ eta: new Date(inDays(30)), verdict })
  })
  // In the last row about 20,500 days divided by 0.0001 give some 205 million, more than the 100
  // million days from 1970 that a Date can hold.
  it.each([
    ['on the first day', { start_date: inDays(0) }, 0.5],
    ['without progress', { start_date }, 0],
    ['at the end', { start_date }, 1],
    ['without a start', {}, 0.5],
    ['beyond the last day there is', { start_date: '1970-01-01' }, 0.0001],
  ])('is missing %s', (_name, goal, progress) => {
    expect(goalPaceForecast(goal, progress, now)).toBeNull()
  })
})

// Ten days is already quiet. In the second row the activity 9 days ago outweighs the creation 40
// days ago, and a goal without dates is not quiet.
test.each([
  [{ created_at: inDays(-10) }, true],
  [{ created_at: inDays(-40), last_activity_at: inDays(-9) }, false],
  [{ created_at: inDays(-40), status: 'someday' }, false],
  [{}, false],
])('quiet: %o is %s', (goal, quiet) => {
  expect(isGoalQuiet(goal, now)).toBe(quiet)
})

test.each([
  [{ type: 'step_sent', payload: { title: 'Buy shoes' } }, 'Sent "Buy shoes" to Tasks'],
  [{ type: 'date_changed', payload: { deadline: null } }, 'Removed the target date'],
  [{ type: 'date_changed', payload: { deadline: inDays(0) } }, 'Set the target to Mar 20, 2026'],
  [{ type: 'from a later version' }, 'Updated the goal'],
])('the logbook says %o as "%s"', (line, text) => {
  expect(goalActivityText(line)).toBe(text)
})

describe('how long ago', () => {
  const minute = 60_000
  const day = 24 * 60 * minute
  // The negative first row lies in the future. From one minute on, the steps are those of
  // date-fns, such as 45 minutes becoming an hour.
  it.each([
    [-day, 'just now'],
    [59_000, 'just now'],
    [minute, '1 minute ago'],
    [44 * minute, '44 minutes ago'],
    [45 * minute, 'about 1 hour ago'],
    [23 * 60 * minute, 'about 23 hours ago'],
    [41 * 60 * minute, '1 day ago'],
    [3 * day, '3 days ago'],
    [40 * day, 'about 1 month ago'],
    [200 * day, '7 months ago'],
    [400 * day, 'about 1 year ago'],
    [640 * day, 'almost 2 years ago'],
  ])('%i ms: %s', (past, text) => {
    expect(relativeAgo(new Date(now.getTime() - past).toISOString(), now)).toBe(text)
  })
  it('says nothing of a time that cannot be read', () => {
    expect([null, '', 'soon'].map((time) => relativeAgo(time, now))).toEqual(['', '', ''])
  })
})
