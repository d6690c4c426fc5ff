// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { setToastSink, type ShowToast } from '@/ui/toasts/toastSink.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { recordSession, recordWaiting } from './sessionRecord.ts'

test('a session that cannot be written is told, kept, and written once when the database works again', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const database = await openPageDatabase()
  const showToast = vi.fn<ShowToast>(() => '')
  setToastSink(showToast)
  onTestFinished(() => setToastSink(null))
  const session = {
    id: 's',
    minutes: 25,
    startAt: '2026-03-06T09:00:00.000Z',
    endAt: '2026-03-06T09:25:00.000Z',
  }
  const rows = () => database.query('SELECT id, start_at, duration_minutes FROM pomodoro_sessions')

  const repair = database.failWhen((sql) => sql.startsWith('INSERT INTO pomodoro'))
  await recordSession(session)
  await recordWaiting()
  expect([await rows(), showToast.mock.calls.length]).toEqual([[], 1])
  repair()
  await Promise.all([recordWaiting(), recordWaiting()])
  await recordWaiting()
  expect(await rows()).toEqual([{ id: 's', start_at: session.startAt, duration_minutes: 25 }])
  await recordSession(session)
  expect([await rows(), showToast.mock.calls.length]).toMatchObject([[{ id: 's' }], 1])
})
