import { expect, test, vi } from 'vitest'
import { registerChannels } from './channels.ts'
import { openStore } from './database/testStore.ts'
import type { AppWindow, Handler } from './shell/Shell.ts'

const windowOf = () => ({ send: vi.fn() }) as unknown as AppWindow & { send: ReturnType<typeof vi.fn> }

/** The channels between an open main, mini and capture window. */
function openChannels(store: object = { onChanged: () => {} }) {
  const windows = {
    main: windowOf(),
    mini: windowOf(),
    capture: windowOf(),
    showApp: async () => {},
    tell: () => {},
  }
  const handlers = new Map<string, Handler>()
  const notice = { click: () => {} }
  const shell = {
    messages: { handle: (channel: string, handler: Handler) => handlers.set(channel, handler) },
    showNotice: (_notice: unknown, onClick: () => void) => (notice.click = onClick),
  }
  registerChannels({ shell, windows, store } as unknown as Parameters<typeof registerChannels>[0])
  const post = (from: 'main' | 'mini' | 'capture', channel: string, payload: unknown) =>
    handlers.get(channel)!(windows[from], payload as never)
  return { windows, notice, post }
}

test('statements sent together are refused as a whole when one names a private table', async () => {
  const store = await openStore()
  const { post } = openChannels(store)
  const label = { sql: "INSERT INTO labels (id, name) VALUES ('a', 'A')" }
  const state = { sql: "INSERT INTO sync_state (key, value) VALUES ('smuggled', '1')" }
  await expect(post('main', 'db-batch', [label, state])).rejects.toThrow(
    'That table is not available to the app screens.',
  )
  expect([store._all('SELECT id FROM labels'), store.getSyncState('smuggled')]).toEqual([[], null])
  expect(await post('main', 'db-batch', [label])).toEqual({ success: true })
})

test('only the mini window commands the timer, with the words it knows', () => {
  const { windows, post } = openChannels()
  post('capture', 'mini-command', 'start')
  post('main', 'mini-command', 'start')
  post('mini', 'mini-command', 'quit')
  post('mini', 'mini-command', ['start'])
  expect(windows.main.send).not.toHaveBeenCalled()
  post('mini', 'mini-command', 'pause')
  expect(windows.main.send.mock.calls).toEqual([['mini-command', 'pause']])
})

test('only the main window says how the timer stands', async () => {
  const { windows, post } = openChannels()
  post('capture', 'timer-state', { mode: 'running' })
  expect(await post('mini', 'get-timer-state', undefined)).toBeNull()
  post('main', 'timer-state', { mode: 'paused' })
  expect(windows.mini.send.mock.calls).toEqual([['timer-state', { mode: 'paused' }]])
})

test.each([
  ['/wellness?practice=box', [['navigate', '/wellness?practice=box']]],
  ['https://elsewhere.example', []],
  [['/tasks'], []],
  [undefined, []],
])('a clicked notice with the route %j', async (route, sent) => {
  const { windows, notice, post } = openChannels()
  post('main', 'show-notification', { title: 'Tea', body: 'Ready', route })
  notice.click()
  await Promise.resolve()
  expect(windows.main.send.mock.calls).toEqual(sent)
})
