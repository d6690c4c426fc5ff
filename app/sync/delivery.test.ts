import { createClient, type SupabaseClient } from '@supabase/supabase-js'
import { expect, onTestFinished, test, vi } from 'vitest'
import { cloudFetch, OUT_OF_TIME } from '../accounts/cloudFetch.ts'
import { openPc } from './testPc.ts'
import type { Cursors } from './transport.ts'

type Trouble = () => Response
const page = (status: number) => () => new Response('<html><h1>Error</h1></html>', { status })
const statementTimeOut: Trouble = () =>
  Response.json({ code: '57014', message: 'canceling statement due to statement timeout' }, { status: 500 })
const hangUp: Trouble = () => {
  throw new TypeError('fetch failed', { cause: new Error('write EPIPE') })
}
const noAnswer: Trouble = () => {
  throw new Error(OUT_OF_TIME)
}

/** The real client over a line on which `troubleFor` says what becomes of a call with these labels. */
async function pcBehind(troubleFor: (ids: readonly string[]) => Trouble | false) {
  const log: ('pull' | 'trouble')[] = []
  const taken = new Set<string>()
  vi.useFakeTimers({ toFake: ['performance'] })
  vi.stubGlobal('fetch', async (_address: unknown, { body }: RequestInit) => {
    const { rows, since } = JSON.parse(String(body)) as { rows?: { id: string }[]; since?: Cursors }
    if (since?.['labels'] === null) log.push('pull')
    if (!rows) return Response.json({})
    const ids = rows.map(({ id }) => id)
    const trouble = troubleFor(ids)
    if (trouble) log.push('trouble')
    else for (const id of ids) taken.add(id)
    return trouble ? trouble() : Response.json(ids.length)
  })
  onTestFinished(() => void vi.useRealTimers().unstubAllGlobals().restoreAllMocks())
  const client: SupabaseClient = createClient('http://cloud.test', 'key', {
    accessToken: async () => 'token',
    realtime: { transport: Object as unknown as typeof WebSocket },
    global: { fetch: cloudFetch },
  })
  const pc = await openPc({ client, userId: 'ada' })
  const add = (count: number) =>
    pc.store._transaction(() => {
      for (let id = 0; id < count; id++)
        pc.store._insertRow('labels', { id: String(id), name: id === 7 ? 'x'.repeat(1_200_000) : 'A' })
    })
  return { ...pc, add, log, taken }
}

test.each([
  ['is too large', page(413), 'in the first upload'],
  ['is too large', page(413), 'later'],
  ['makes the server hang up', hangUp, 'later'],
  ['takes the database too long', statementTimeOut, 'in the first upload'],
  ['takes the gateway too long', page(504), 'later'],
  ['gets no answer in time', noAnswer, 'later'],
])('a row that %s keeps back neither the others nor the pull (%#)', async (_case, trouble, when) => {
  let isBad = true
  const { engine, add, log, taken } = await pcBehind((ids) => isBad && ids.includes('7') && trouble)
  if (when === 'later') await engine.cycle()
  add(300)
  expect(await engine.cycle()).toMatchObject({ status: 'ok', refusal: expect.any(Error) })
  expect([taken.size, engine.pending()]).toEqual([299, 1])

  log.length = 0
  expect(await engine.cycle()).toMatchObject({ refusal: expect.any(Error) })
  vi.advanceTimersByTime(60_000)
  await engine.cycle()
  expect(log).toEqual(['pull', 'pull', 'trouble'])

  isBad = false
  vi.advanceTimersByTime(60_000)
  expect(await engine.cycle()).toMatchObject({ pushed: 1, refusal: null })
})

test.each([
  ['a dead line', () => noAnswer],
  ['a cloud that is slow for every row', (ids: readonly string[]) => ids.length > 0 && noAnswer],
])('%s costs two waits, and afterwards every row goes up at once', async (_case, troubleFor) => {
  let isBad = true
  const { engine, add, log, taken } = await pcBehind((ids) => isBad && troubleFor(ids))
  add(1000)
  await expect(engine.cycle()).rejects.toMatchObject({ code: 'offline' })
  expect(log).toEqual(['trouble', 'trouble'])
  isBad = false
  expect(await engine.cycle()).toMatchObject({ refusal: null })
  expect([taken.size, engine.pending()]).toEqual([1000, 0])
})
