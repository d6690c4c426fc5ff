import { addDays } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import { deadlineDayText } from '../goalDays.ts'
import { describe, expect, it, test } from 'vitest'
import { describeInZones } from '../../../tests/timeZones.ts'
import { goalDraftOf, milestonesHint, targetDayHint, wizardFieldsOf } from './goalDraft.ts'

const now = () => new Date(2026, 2, 11, 23, 30)

describeInZones(['America/New_York', 'Europe/Berlin', 'Pacific/Auckland'], () => {
  test('a chosen day comes back as the same day', () => {
    const draft = goalDraftOf(
      { ...wizardFieldsOf(), title: 'Run', day: '2026-03-29' },
      { isNew: true, canShare: false },
    )!
    expect(draft.fields.deadline).toBe(new Date(2026, 2, 29, 12).toISOString())
    expect(wizardFieldsOf(draft.fields).day).toBe('2026-03-29')
  })

  test.each([
    [-1, 'Target: Tuesday, Mar 10, 2026 (in the past)'],
    [0, 'Target: Wednesday, Mar 11, 2026 (in 0 days)'],
    [1, 'Target: Thursday, Mar 12, 2026 (in 1 day)'],
    [59, 'Target: Saturday, May 9, 2026 (in 59 days)'],
    [60, 'Target: Sunday, May 10, 2026 (in about 2 months)'],
    [365, 'Target: Thursday, Mar 11, 2027 (in about 12 months)'],
  ])('a target %i days away', (days, hint) => {
    expect(targetDayHint(dayKey(addDays(now(), days)), now())).toBe(hint)
  })
})

describe('what the wizard hands over', () => {
  const filled = {
    ...wizardFieldsOf(),
    title: '  Launch my site ',
    area: ' Career ',
    milestones: ['Design', ' '],
    nextMilestone: ' Publish ',
    withFriends: true,
  }

  it('takes along the milestone that is only typed', () => {
    expect(goalDraftOf(filled, { isNew: true, canShare: true })).toEqual({
      fields: {
        title: 'Launch my site',
        emoji: '🎯',
        color: 'blue',
        category: 'Career',
        why: '',
        deadline: null,
      },
      milestoneTitles: ['Design', 'Publish'],
      options: { withFriends: true },
    })
  })
  it('shares only a new goal, and only while Grove can be reached', () => {
    expect(goalDraftOf(filled, { isNew: true, canShare: false })!.options.withFriends).toBe(false)
    const edited = goalDraftOf(filled, { isNew: false, canShare: true })!
    expect([edited.options.withFriends, edited.milestoneTitles]).toEqual([false, []])
  })
  it('is nothing without a title', () => {
    expect(goalDraftOf({ ...filled, title: '  ' }, { isNew: true, canShare: true })).toBeNull()
  })
})

test('days that cannot be read are no days', () => {
  expect(['', null, undefined, 'soon'].map(deadlineDayText)).toEqual(['', '', '', ''])
  expect(targetDayHint('')).toBe('No target date. You can add one later.')
})

test.each([2, 3, 6, 7])('%i milestones', (count) => {
  expect(milestonesHint(count).startsWith('Nice shape.')).toBe(count === 3 || count === 6)
})
