import { beforeEach, expect, test, vi } from 'vitest'
import { diaryService } from '@/diary/diaryService.ts'
import { createVault, lockVault } from '@/diary/vaultCrypto.ts'
import { taskService } from '@/tasks/taskService.ts'
import { testTask } from '@/tasks/testTask.ts'
import { openPageDatabase } from '../../../../tests/pageDatabase.ts'
import { closedDay } from '@/wellness/evening/dayClosing.ts'
import { closeTheDay } from './closingTheDay.ts'

const today = '2026-03-09'
const onClosed = vi.fn()
beforeEach(() => {
  const page = new EventTarget()
  vi.stubGlobal('window', page)
  page.addEventListener('pellmora:day-closed', () => onClosed(closedDay.get()))
  onClosed.mockReset()
  lockVault()
})

test('closing the day moves, frees and writes; a blank line writes nothing', async () => {
  const { query } = await openPageDatabase()
  const [moved, freed] = [testTask({ focus_date: today }), testTask({ focus_date: today })]
  for (const task of [moved, freed]) await taskService.add(task)

  await closeTheDay({ day: today, keep: [moved.id], drop: [freed.id], wentWell: ' Ana & I <3 rain ' })
  const days = new Map((await taskService.getAll()).map(({ id, focus_date }) => [id, focus_date]))
  expect([days.get(moved.id), days.get(freed.id)]).toEqual(['2026-03-10', null])
  expect(await diaryService.getAll()).toMatchObject([
    {
      entry_type: 'evening',
      entry_date: today,
      content:
        '<h3>What went well</h3><p>Ana &amp; I &lt;3 rain</p><h3>What I learned</h3><p></p><h3>One thing for tomorrow</h3><p></p>',
    },
  ])
  expect(onClosed.mock.calls).toEqual([[today]])
  // The row that tells the other PCs.
  await expect
    .poll(() => query("SELECT value FROM app_meta WHERE key = 'state:dashboard_day_closed'"))
    .toEqual([{ value: today }])

  await closeTheDay({ day: today, keep: [], drop: [], wentWell: '  ' })
  expect(await diaryService.getAll()).toHaveLength(1)
})

test('a diary that is locked in the meantime gets no clear text, and the day stays open', async () => {
  await openPageDatabase()
  const { record } = await createVault('1234')
  await diaryService.encryptAll(record)
  lockVault()
  await expect(closeTheDay({ day: today, keep: [], drop: [], wentWell: 'Rain' })).rejects.toThrow()
  expect(await diaryService.getAll()).toEqual([])
  expect(onClosed).not.toHaveBeenCalled()
})
