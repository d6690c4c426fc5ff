// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { defaultSettings } from '@/settings/settings.ts'

vi.mock('@/sound/cues.ts', async (original) => ({ ...(await original<object>()), playCue: vi.fn() }))

type Service = typeof import('./notificationService.ts')
let service: Service
const notices = vi.fn()
const onNudge = vi.fn()

const lists = {
  tasks: [{ title: 'Report', status: 'pending' as const, focus_date: dayKey() }],
  goals: [{ title: 'Move house', status: null }],
  habits: [{ completedToday: false }, { completedToday: true }],
}
const kinds = () => onNudge.mock.calls.map(([message]) => (message as { subType: string }).subType)

beforeEach(async () => {
  vi.useFakeTimers()
  vi.resetModules()
  vi.clearAllMocks()
  localStorage.clear()
  Object.assign(window, { AppBridge: { sendNotification: notices } })
  vi.stubGlobal('Notification', { permission: 'granted', requestPermission: async () => 'granted' })
  service = await import('./notificationService.ts')
})
afterEach(() => {
  service.stopNotificationService()
  delete document.documentElement.dataset.winddown
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('the kinds take turns and the first text of a page is the second of its list', () => {
  for (let turn = 0; turn < 4; turn++) service.sendMotivationalNotification(defaultSettings, lists, onNudge)
  expect(kinds()).toEqual(['habit', 'focus', 'goal', 'habit'])
  expect(notices.mock.calls[0]).toEqual([
    { title: 'Habits', body: '1 habit is still open today. Two minutes is enough.' },
  ])
})

test('a nudge that may not be sent keeps its turn', () => {
  const send = () => service.sendMotivationalNotification(defaultSettings, lists, onNudge)
  localStorage.setItem('focus_mode', 'running')
  expect(send()).toBe(false)
  localStorage.setItem('focus_mode', 'setup')
  document.documentElement.dataset.winddown = 'on'
  expect(send()).toBe(false)
  delete document.documentElement.dataset.winddown
  expect(send()).toBe(true)
  expect(kinds()).toEqual(['habit'])
})

test('fresh lists every minute neither delay the hourly nudge nor are they missed', () => {
  for (let minute = 0; minute < 60; minute++) {
    const habits = minute < 30 ? lists.habits : [{ completedToday: false }, { completedToday: false }]
    service.startNotificationService(defaultSettings, { ...lists, habits }, onNudge)
    vi.advanceTimersByTime(60_000)
  }
  expect(onNudge).toHaveBeenCalledOnce()
  expect(notices.mock.calls[0]).toMatchObject([{ body: expect.stringContaining('2 habits') }])
})

test('the master switch and the own switch of the nudges both stop them', () => {
  for (const off of ['notificationsEnabled', 'motivationalNotificationsEnabled'] as const) {
    service.startNotificationService(defaultSettings, lists, onNudge)
    service.startNotificationService({ ...defaultSettings, [off]: false }, lists, onNudge)
    vi.advanceTimersByTime(3 * 3_600_000)
  }
  expect(onNudge).not.toHaveBeenCalled()
})
