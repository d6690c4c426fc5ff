// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { attentionSnoozes, isSnoozed, snooze } from './attentionSnooze.ts'

test('a reminder is quiet until midnight, and past entries leave with the next one', async () => {
  const { query } = await openPageDatabase()
  await query("INSERT INTO app_meta (key, value) VALUES ('attention_snooze', ?)", [
    JSON.stringify({ old: '2026-03-04', other: '2026-03-09', odd: 7 }),
  ])
  const evening = new Date(2026, 2, 4, 23, 30)
  await snooze('needdate', evening)

  expect(isSnoozed(attentionSnoozes.get(), 'needdate', evening)).toBe(true)
  expect(isSnoozed(attentionSnoozes.get(), 'needdate', new Date(2026, 2, 5, 0, 0))).toBe(false)
  const [row] = await query<{ value: string }>("SELECT value FROM app_meta WHERE key = 'attention_snooze'")
  expect(JSON.parse(row!.value)).toEqual({ other: '2026-03-09', needdate: '2026-03-05' })
})
