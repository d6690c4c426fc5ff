/*
 * Counts how often the service is asked for a note's text while it is read ahead, read, changed
 * and read twice more. The real service runs against a test database, with a spy that only
 * listens.
 */
import { expect, test, vi } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { readBody, readBodyAhead } from './noteBodies.ts'
import { notesService } from './notesService.ts'

test('a text that was read ahead is read again only once the note has changed', async () => {
  vi.stubGlobal('window', new EventTarget())
  const store = await openPageDatabase()
  const id = await notesService.create({ content: '<p>One</p>' })
  const stamp = async () =>
    (await store.query<{ updated_at: string }>('SELECT updated_at FROM notes'))[0]!.updated_at
  const reads = vi.spyOn(notesService, 'getBody')

  const first = { id, updated_at: await stamp() }
  readBodyAhead(first)
  // Both calls start before either has stored a read. The later one then finds the other's promise
  // and shares it, which makes one read.
  expect(await readBody(first)).toMatchObject({ content: '<p>One</p>' })
  expect(reads).toHaveBeenCalledTimes(1)

  await notesService.update(id, { content: '<p>Two</p>' }, { seen: first.updated_at })
  const second = { id, updated_at: await stamp() }
  expect(await readBody(second)).toMatchObject({ content: '<p>Two</p>' })
  // The stamp still matches, so this answer comes from the kept text.
  expect(await readBody(second)).toMatchObject({ content: '<p>Two</p>' })
  expect(reads).toHaveBeenCalledTimes(2)
})
