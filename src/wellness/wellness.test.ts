import { afterEach, expect, it, vi } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { focusSessionLog } from '@/timer/focusSessionService.ts'
import { wellnessArticles } from './articles/articles.ts'
import { keepGratitude } from './gratitudeEntry.ts'
import { filterLibrary, type Shelf } from './library/library.ts'
import { suggestPractice, wellnessGreeting } from './page/checkIn.ts'
import { wellnessLog } from './wellnessService.ts'
import { createWellnessStore } from './wellnessStore.ts'

const at = (time: string) => vi.useFakeTimers({ now: new Date(time), toFake: ['Date'] })
afterEach(() => void vi.useRealTimers())

it('counts what was done since midnight', async () => {
  const { query } = await openPageDatabase()
  at('2026-03-10T12:00')
  for (const kind of ['eyes', 'eyes', 'box'] as const) await wellnessLog.log(kind, 96)
  await focusSessionLog.record({ minutes: 50 })
  await focusSessionLog.record({ minutes: 5, type: 'shortBreak' })
  await query(
    "INSERT INTO wellness_log (id, kind, created_at) VALUES ('old', 'walk', '2024-01-01T10:00:00.000Z')",
  )
  expect(await wellnessLog.today()).toEqual({
    by: { eyes: 2, box: 1 },
    breaks: 2,
    practices: 3,
    focusMinutes: 50,
    breathed: false,
  })
})

it('counts the breathing after midnight to the evening before, and not to the next one', async () => {
  await openPageDatabase()
  const breathedAt = async (time: string) => {
    at(time)
    return (await wellnessLog.today()).breathed
  }
  at('2026-03-09T23:50')
  await wellnessLog.log('478', 120)
  expect(await breathedAt('2026-03-10T00:30')).toBe(true)
  await wellnessLog.log('478', 120)
  expect(await breathedAt('2026-03-10T22:00')).toBe(false)
})

it('remembers the furthest point of an article and the day on which its end was reached', async () => {
  const { query } = await openPageDatabase()
  const store = createWellnessStore()
  const close = store.open()
  const [first, second, third] = wellnessArticles.map(({ id }) => id)
  await store.saveProgress(first!, 0.95)
  const [{ read_at: readAt }] = (await query<{ read_at: string }>('SELECT read_at FROM article_state')) as [
    { read_at: string },
  ]
  await store.toggleBookmark(first!)
  await store.saveProgress(first!, 0.1)
  await store.saveProgress(second!, 0.05)
  await store.saveProgress(third!, 0.06)
  expect(
    await query('SELECT article_id, bookmarked, progress, read_at FROM article_state ORDER BY 1'),
  ).toEqual([
    { article_id: first, bookmarked: 1, progress: 0.95, read_at: readAt },
    { article_id: second, bookmarked: 0, progress: 0.05, read_at: null },
    { article_id: third, bookmarked: 0, progress: 0.06, read_at: null },
  ])
  await store.toggleBookmark(first!)
  const states = new Map(store.rows().articles.map((state) => [state.article_id, state]))
  const on = (shelf: Shelf, search = '') =>
    filterLibrary(wellnessArticles, states, { shelf, category: 'All', search }).map(({ id }) => id)
  expect([on('continue'), on('saved'), on('read'), on('read', 'no such words')]).toEqual([
    [third],
    [],
    [first],
    [],
  ])
  close()
})

it('writes a good thing into the Diary, and never in the clear into a protected one', async () => {
  const { query } = await openPageDatabase()
  expect(await keepGratitude('Tea & <rain> > snow')).toBe(true)
  expect(await query('SELECT entry_type, title, content, word_count, encrypted FROM diary_entries')).toEqual([
    {
      entry_type: 'gratitude',
      title: 'One good thing',
      content: '<p>Tea &amp; &lt;rain> > snow</p>',
      word_count: 5,
      encrypted: 0,
    },
  ])
  await query(
    "INSERT INTO diary_vault (id, salt_pin, wrapped_pin, salt_rec, wrapped_rec) VALUES ('vault', '', '', '', '')",
  )
  expect(await keepGratitude('A secret')).toBe(false)
  expect(await query('SELECT COUNT(*) AS n FROM diary_entries')).toEqual([{ n: 1 }])
})

it.each([
  ['low', 'tense', 'ground'],
  ['high', 'tense', 'box'],
  ['high', 'over', 'sigh'],
  ['low', 'calm', 'stretch'],
  ['high', 'calm', 'gratitude'],
  ['ok', 'calm', 'eyes'],
] as const)('energy %s and stress %s: %s', (energy, stress, id) => {
  expect(suggestPractice(energy, stress).id).toBe(id)
})

it('greets by the clock', () => {
  const at = (hour: number) => wellnessGreeting(new Date(2025, 2, 4, hour))
  expect([4, 5, 12, 17].map(at)).toEqual(['Still up?', 'Good morning.', 'Good afternoon.', 'Good evening.'])
})
