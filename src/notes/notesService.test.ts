/*
 * Runs the notes service against a newly opened test database for each test, together with its
 * neighbours that read task notes and keep small state. Several tests write SQL directly to set up
 * what the service would not produce by itself, such as an old time stamp or broken JSON, and then
 * look at the result through the service.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { readTaskNotes } from '@/tasks/item/taskNotesService.ts'
import { openPageDatabase, type PageDatabase } from '../../tests/pageDatabase.ts'
import { appMetaStore } from '@/store/appMetaService.ts'
import { onboardingStore } from '@/today/onboardingStore.ts'
import { notesService } from './notesService.ts'

let store: PageDatabase
beforeEach(async () => {
  vi.stubGlobal('window', new EventTarget())
  store = await openPageDatabase()
})

test('a linked note is found from its target until it is in the trash', async () => {
  const plan = await notesService.createLinked({
    title: 'Plan',
    content: '<p>a &amp; b</p>',
    targetType: 'task',
    targetId: 't1',
  })
  const link = await notesService.addLink(plan, 'task', 't1')
  // The note was linked when it was made, and adding the link again answers with the existing id
  // each time.
  expect(await notesService.addLink(plan, 'task', 't1')).toBe(link)
  const captured = await notesService.create({ title: 'Call', inbox: true })
  await notesService.addLink(captured, 'task', 't2')

  expect(await notesService.notesFor('task', 't1')).toMatchObject([
    { id: plan, title: 'Plan', plain_text: 'a & b' },
  ])
  // The kind of target counts as well as its id: t1 is linked as a task, not as an event.
  expect(await notesService.notesFor('event', 't1')).toEqual([])
  // Lunch gets no link, so linkedEvents must leave it out.
  await store.query(
    "INSERT INTO events (id, title, start_at, end_at) VALUES ('e1', 'Talk', '', ''), ('e2', 'Lunch', '', '')",
  )
  await notesService.addLink(plan, 'event', 'e1')
  expect(await notesService.linkedEvents()).toEqual([{ id: 'e1', title: 'Talk' }])
  expect(await readTaskNotes()).toEqual([
    { task_id: 't1', note_id: plan, title: 'Plan' },
    { task_id: 't2', note_id: captured, title: 'Call' },
  ])
  // Only the trash date is set. The link rows stay, so it is the date that hides the note from its
  // targets.
  await store.query('UPDATE notes SET trashed_at = ? WHERE id = ?', ['2024-05-01T00:00:00.000Z', plan])
  expect(await notesService.notesFor('task', 't1')).toEqual([])
  expect(await readTaskNotes()).toHaveLength(1)
})

test('an undone label deletion brings the label back to its notes', async () => {
  await store.query("INSERT INTO labels (id, name) VALUES ('l', 'Work')")
  // The label is named twice on purpose; the captured rows below hold a single pair.
  await notesService.create({ title: 'A', labelIds: ['l', 'l'] })
  const captured = await notesService.captureLabel('l')
  // Empties both tables directly, so what comes back can only stem from the captured rows.
  await store.query('DELETE FROM note_labels')
  await store.query('DELETE FROM labels')
  await notesService.restoreCaptured(captured)
  expect(await notesService.captureLabel('l')).toMatchObject([
    { rows: [{ name: 'Work' }] },
    { rows: [{ label_id: 'l' }] },
  ])
})

const dayMs = 86_400_000

test('what lay in the Trash for 30 days goes, but not by a clock that has just jumped', async () => {
  // Only Date is faked. Timers keep running, so waiting on the database works as usual.
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  // Tidies and then lists what remains, sorted so that the order of the list doesn't matter.
  const left = async () => {
    await notesService.tidy()
    return (await notesService.getAll()).map(({ id }) => id).toSorted()
  }
  const start = Date.now()
  for (const id of ['kept', 'old', 'young']) await notesService.create({ title: id }, id)
  const trashed = (id: string, days: number) =>
    store.query('UPDATE notes SET trashed_at = ? WHERE id = ?', [
      new Date(start - days * dayMs).toISOString(),
      id,
    ])
  // Lies 0.1 days past the limit, and the next one 0.1 days short of it.
  await trashed('old', 30.1)
  await trashed('young', 29.9)
  expect(await left()).toEqual(['kept', 'young'])

  // A start with the year set wrong, and one after it was set right.
  vi.setSystemTime(start + 365 * dayMs)
  // By this clock the young note has been in the Trash for 394.9 days, yet a leap of a year is not
  // believed.
  expect(await left()).toEqual(['kept', 'young'])
  vi.setSystemTime(start + dayMs)
  // At 30.9 days the note is due, but the clock has just jumped back by 364 days, so it is spared
  // once more.
  expect(await left()).toEqual(['kept', 'young'])
  vi.setSystemTime(start + 2 * dayMs)
  // One ordinary day later the clock is believed, and the note, now 31.9 days in the Trash, goes.
  expect(await left()).toEqual(['kept'])
})

test('the list reads again only what has changed', async () => {
  for (const id of ['a', 'b', 'c']) await notesService.create({ title: id }, id)
  const before = await notesService.getAll()
  // Gives the update a later time stamp than the creation; within the same millisecond the change
  // could go unnoticed.
  await new Promise((resolve) => setTimeout(resolve, 5))
  // The plain text handed in is ignored and worked out from the content instead.
  await notesService.update('a', { content: '<p>x &lt; y</p>', plain_text: 'wrong' })
  const after = await notesService.getAll(before)
  expect(after[0]).toMatchObject({ id: 'a', plain_text: 'x < y' })
  // includes compares object identity: b and c are the very objects from the first read, and only
  // a is new.
  expect(after.filter((note) => before.includes(note)).map(({ id }) => id)).toHaveLength(2)
  // A name that every plain object inherits must not pass for a field of a note. With nothing to
  // write, the answer is null.
  expect(await notesService.update('a', { constructor: 1 } as object)).toBeNull()
})

test('pinning, archiving and sorting are no edits', async () => {
  const old = '2024-05-01T08:00:00.000Z'
  await notesService.create({ title: 'a' }, 'a')
  await notesService.create({ title: 'b' }, 'b')
  // Without an edit date of its own, the note has only updated_at to go by, and that is the date
  // expected below.
  await store.query("UPDATE notes SET updated_at = ?, edited_at = NULL WHERE id = 'a'", [old])
  await notesService.update('a', { pinned: 1 }, { touch: false })
  // Sorting a note without giving it a label or goal still must not count as an edit.
  await notesService.keepSorted('a', { labels: {}, goalId: null })
  const recent = async () => (await notesService.getRecent(5)).map(({ id }) => id)
  expect(await recent()).toEqual(['b', 'a'])
  expect((await notesService.getAll()).find(({ id }) => id === 'a')).toMatchObject({ edited_at: old })
  // A new title is an edit, so this note moves ahead of the other.
  await notesService.update('a', { title: 'c' }, { seen: new Date().toISOString() })
  expect(await recent()).toEqual(['a', 'b'])
})

test('only a note in which nothing was ever put is thrown away on leaving', async () => {
  // A label alone doesn't save a note: one made in a label's view gets it without the user doing
  // anything.
  await notesService.create({ labelIds: ['l'] }, 'blank')
  await notesService.create({ content: '<p>word</p>' }, 'text')
  // A sketch is kept even with no strokes in it.
  await notesService.create({ kind: 'sketch' }, 'sketch')
  // There are no words here, but the picture counts as content.
  await notesService.create(
    { content: '<figure><img alt="" src="data:image/png;base64,A"></figure>' },
    'drawn',
  )
  await notesService.create({}, 'linked')
  // A link is reason enough to keep a note with no text.
  await notesService.addLink('linked', 'goal', 'g')
  const discarded: string[] = []
  for (const id of ['blank', 'text', 'sketch', 'drawn', 'linked'])
    if (await notesService.discardIfEmpty(id)) discarded.push(id)
  expect(discarded).toEqual(['blank'])
})

test('small state survives as JSON, and what is not JSON gives the fallback', async () => {
  await appMetaStore.set('snooze', { a: 1 })
  // A lone brace can't be parsed, so the fallback 7 is expected.
  await store.query("INSERT INTO app_meta (key, value) VALUES ('broken', '{')")
  expect([await appMetaStore.get('snooze'), await appMetaStore.get('broken', 7)]).toEqual([{ a: 1 }, 7])
})

test('the welcome is remembered, and existing data is seen in every table', async () => {
  expect(await onboardingStore.load()).toBeNull()
  const heard = vi.fn()
  // subscribe returns the function that ends the subscription, which runs when the test is over.
  onTestFinished(onboardingStore.subscribe(heard))
  await onboardingStore.update({ welcomed: '2024-05-01' })
  await onboardingStore.update({ tour: 'done' })
  expect(heard).toHaveBeenCalledTimes(2)
  // The second update adds to the first and doesn't replace it.
  expect(await appMetaStore.get('onboarding')).toEqual({ welcomed: '2024-05-01', tour: 'done' })

  await notesService.create({ title: 'A' })
  const counts = await onboardingStore.countUsage()
  // Of the seven counts, just the one for notes is above zero after a single note is made.
  expect(Object.entries(counts).filter(([, count]) => count > 0)).toEqual([['notes', 1]])
  expect(Object.keys(counts)).toHaveLength(7)
})
