import { expect, test } from 'vitest'
import { defaultSettings } from '@/settings/defaultSettings.ts'
import { testTask } from '@/tasks/testTask.ts'
import { decideArrival, type ArrivalFacts } from './arrivalCheck.ts'

/** A Tuesday morning on which nothing has happened yet. */
const facts = (): ArrivalFacts => ({
  now: new Date('2025-03-04T09:00'),
  settings: defaultSettings,
  onboarding: { welcomed: '2025-01-01', tour: 'done' },
  visible: true,
  timerActive: false,
  occupied: false,
  lastShownDay: '2025-03-03',
  lastActiveDay: '2025-03-03',
  closedToday: false,
  tasks: [],
  completions: [],
  focusHistory: [],
})

const startup = (change: object) => ({
  settings: { ...defaultSettings, startup: { ...defaultSettings.startup, ...change } },
})
const quiet = {
  settings: {
    ...defaultSettings,
    notifications: { ...defaultSettings.notifications, quiet: { enabled: true, from: '08:00', to: '10:00' } },
  },
}
const evening = { now: new Date('2025-03-04T19:00') }
const focusTask = testTask({ focus_date: '2025-03-04' })
const shownToday = { lastShownDay: '2025-03-04' }

test.each<[string, Partial<ArrivalFacts>, string, string | undefined]>([
  ['an ordinary morning', {}, 'decided', 'plan'],
  ['a morning with a plan', { tasks: [focusTask] }, 'decided', 'begin'],
  ['a morning whose plan is done', { tasks: [{ ...focusTask, status: 'completed' }] }, 'decided', 'begin'],
  ['an evening', evening, 'decided', 'close'],
  ['the hours after midnight', { now: new Date('2025-03-05T01:00') }, 'decided', 'close'],
  ['a night whose evening was decided', { now: new Date('2025-03-04T03:59') }, 'active', undefined],
  ['the morning after it', { now: new Date('2025-03-04T04:01') }, 'decided', 'plan'],
  [
    'the night of the welcome',
    { now: new Date('2025-03-05T00:30'), onboarding: { welcomed: '2025-03-04', tour: null } },
    'untouched',
    undefined,
  ],
  [
    'a welcome after midnight',
    { now: new Date('2025-03-05T00:30'), onboarding: { welcomed: '2025-03-05', tour: null } },
    'untouched',
    undefined,
  ],
  ['an evening of a closed day', { ...evening, closedToday: true }, 'decided', undefined],
  ['an evening without its close', { ...evening, ...startup({ eveningClose: false }) }, 'decided', undefined],
  ['an evening after days away', { ...evening, lastActiveDay: '2025-02-27' }, 'decided', 'fresh'],
  [
    'a focus session since then',
    { lastActiveDay: '2025-02-27', focusHistory: [{ date: '2025-03-02', minutes: 25 }] },
    'decided',
    'plan',
  ],
  [
    'a day in the history without a minute',
    { lastActiveDay: '2025-02-27', focusHistory: [{ date: '2025-03-02', minutes: 0 }] },
    'decided',
    'fresh',
  ],
  ['the second visit of the day', shownToday, 'active', undefined],
  [
    'a Saturday off',
    { now: new Date('2025-03-08T09:00'), ...startup({ arrival: 'weekdays' }) },
    'active',
    undefined,
  ],
  ['quiet hours', quiet, 'untouched', undefined],
  ['a running session', { timerActive: true }, 'untouched', undefined],
  ['a hidden window', { visible: false }, 'untouched', undefined],
  ['an open dialog', { occupied: true }, 'untouched', undefined],
  ['nobody knows yet whether it is a newcomer', { onboarding: undefined }, 'untouched', undefined],
  ['the day of the welcome', { onboarding: { welcomed: '2025-03-04', tour: null } }, 'untouched', undefined],
  [
    'the first day here of somebody with data',
    { onboarding: { welcomed: '2025-03-04', tour: null, existing: true } },
    'decided',
    'plan',
  ],
  [
    'a preview, whatever stands against it',
    { ...quiet, ...shownToday, occupied: true, preview: true },
    'decided',
    'plan',
  ],
  [
    'a preview in the evening of a closed day',
    { ...evening, closedToday: true, preview: true },
    'decided',
    'close',
  ],
])('%s', (_name, change, day, mode) => {
  const decision = decideArrival({ ...facts(), ...change })
  expect([decision.day, decision.card?.mode]).toEqual([day, mode])
})
