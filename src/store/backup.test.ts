import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const values = new Map<string, string>()
const files = new Map<string, Blob>()
vi.mock('@/platform/trackFiles.ts', async (original) => {
  const real = await original<typeof import('@/platform/trackFiles.ts')>()
  const trackFiles: typeof real.trackFiles = {
    put: async (id, file) => {
      if (id === 'too-large') throw new Error('full')
      files.set(id, file)
    },
    get: async (id) => files.get(id),
    remove: async (id) => void files.delete(id),
    ids: async () => [...files.keys()],
  }
  return { ...real, trackFiles }
})

const bridge = {
  backupData: vi.fn(),
  restoreData: vi.fn(),
  pageValuesTaken: vi.fn(async () => {}),
  dbQuery: async (sql: string) =>
    sql.startsWith('SELECT')
      ? [{ key: 'state:focus_duration', value: '30', updated_at: '2020-01-01T00:00:00.000Z' }]
      : { success: true },
}

beforeEach(() => {
  values.clear()
  files.clear()
  const localStorage = {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => void values.set(key, value),
    removeItem: (key: string) => void values.delete(key),
  }
  vi.stubGlobal('window', { AppBridge: bridge, localStorage })
})
afterEach(() => vi.unstubAllGlobals())

const song = 'data:audio/mpeg;base64,AP+A'

test('a backup gets the music song by song, and only the values on its list', async () => {
  const { createBackup } = await import('./backup.ts')
  files.set('mine', new Blob([Uint8Array.of(0, 255, 128)], { type: 'audio/mpeg' }))
  values.set('theme', 'light')
  values.set('focus_mode', 'running')
  const saved = { saved: true, rows: 1, filePath: 'x', missing: [] }
  for (const answer of [{ saved: false, song: 'mine' }, { saved: false, song: 'gone' }, saved])
    bridge.backupData.mockResolvedValueOnce(answer)
  expect(await createBackup()).toEqual(saved)
  expect(bridge.backupData.mock.calls).toEqual([
    [{ local: { theme: 'light' } }],
    [{ reply: song }],
    [{ reply: null }],
  ])
})

test('a plain browser offers no backup', async () => {
  const { createBackup } = await import('./backup.ts')
  vi.stubGlobal('window', {})
  expect(await createBackup()).toEqual({ saved: false, unsupported: true })
})

test('a restore keeps the music, and lets every restored value win', async () => {
  const { restoreBackup } = await import('./backup.ts')
  const { syncedStore } = await import('./syncedState.ts')
  syncedStore.follow('focus_duration')
  values.set('focus_duration', '50')
  values.set('syncedStore:at', JSON.stringify({ focus_duration: '2099-01-01T00:00:00.000Z' }))
  const local = { theme: 'light', accent: 7, focus_mode: 'x' }
  for (const id of ['mine', 'too-large'])
    bridge.restoreData.mockResolvedValueOnce({ restored: false, song: { id, src: song } })
  bridge.restoreData.mockResolvedValueOnce({ restored: true, rows: 1, safetyCopy: null, local })
  await restoreBackup()

  expect(bridge.restoreData.mock.calls.slice(1)).toEqual([[{ reply: true }], [{ reply: false }]])
  expect([...new Uint8Array(await files.get('mine')!.arrayBuffer())]).toEqual([0, 255, 128])
  expect([values.get('theme'), values.has('accent'), values.has('focus_mode')]).toEqual([
    'light',
    false,
    false,
  ])
  expect(values.get('focus_duration')).toBe('30')
  const stamps = JSON.parse(values.get('syncedStore:at')!) as Record<string, string>
  expect(Date.now() - Date.parse(stamps.theme!)).toBeLessThan(5000)
  expect(stamps.focus_duration).toBe('2020-01-01T00:00:00.000Z')
  expect(bridge.pageValuesTaken).toHaveBeenCalledOnce()
})

const hidden = { shelf: false, level: false }
const shown = { shelf: true, level: true }
test.each([
  ['what friends see stays as somebody has chosen it here', '2026', true, hidden],
  ['it goes by the backup where nobody has chosen yet', null, true, shown],
  ['Grove stays off where it was switched off, and nothing else was chosen', null, false, shown],
])('after a restore %s', async (_rule, chosenAt, enabled, visibility) => {
  const { takeRestoredValues } = await import('./backup.ts')
  const now = { enabled, nativeNotify: false, visibility: chosenAt ? hidden : { shelf: true, level: false } }
  values.set('app-settings', JSON.stringify({ soundVolume: 1, grove: now }))
  if (chosenAt) values.set('app-settings-at', chosenAt)
  const backup = { soundVolume: 0.5, grove: { enabled: true, nativeNotify: true, visibility: shown } }
  // A kill in the middle lets the page do it twice.
  for (let time = 0; time < 2; time++) await takeRestoredValues({ 'app-settings': JSON.stringify(backup) })
  expect(JSON.parse(values.get('app-settings')!)).toEqual({
    soundVolume: 0.5,
    grove: { enabled, nativeNotify: true, visibility },
  })
})
