import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const values = new Map<string, string>()
const files = new Map<string, Blob>()
vi.mock('@/platform/trackFiles.ts', async (original) => {
  const real = await original<typeof import('@/platform/trackFiles.ts')>()
  const store = {
    put: async (id: string, file: Blob) => {
      if (id === 'too-large') throw new Error('full')
      files.set(id, file)
    },
    get: async (id: string) => files.get(id),
  } as unknown as typeof real.trackFiles
  return {
    ...real,
    withTrackBytes: (text: string) => real.withTrackBytes(text, store),
    withTracksKept: (text: string) => real.withTracksKept(text, store),
  }
})

const bridge = {
  backupData: vi.fn(async (request: unknown) => ({ saved: true, ...(request as object) })),
  restoreData: vi.fn(),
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
const settings = (...tracks: [id: string, src: string][]) =>
  JSON.stringify({ soundVolume: 1, playlist: tracks.map(([id, src]) => ({ id, src, name: id })) })

test('a backup carries the music itself, and only the values on its list', async () => {
  const { createBackup } = await import('./backup.ts')
  files.set('mine', new Blob([Uint8Array.of(0, 255, 128)], { type: 'audio/mpeg' }))
  values.set('app-settings', settings(['mine', 'kept-track:mine'], ['gone', 'kept-track:gone']))
  values.set('theme', 'light')
  values.set('focus_mode', 'running')
  expect(await createBackup()).toMatchObject({ saved: true })
  expect(bridge.backupData).toHaveBeenCalledWith({
    local: { 'app-settings': settings(['mine', song]), theme: 'light' },
  })
})

test('a plain browser offers no backup', async () => {
  const { createBackup } = await import('./backup.ts')
  vi.stubGlobal('window', {})
  expect(await createBackup()).toEqual({ saved: false, unsupported: true })
})

test('a restore keeps the music out of page storage and lets every restored value win', async () => {
  const { restoreBackup } = await import('./backup.ts')
  const { syncedStore } = await import('./syncedState.ts')
  syncedStore.follow('focus_duration')
  values.set('focus_duration', '50')
  values.set('syncedStore:at', JSON.stringify({ focus_duration: '2099-01-01T00:00:00.000Z' }))
  const local = {
    theme: 'light',
    accent: 7,
    focus_mode: 'x',
    'app-settings': settings(['mine', song], ['too-large', song]),
  }
  vi.spyOn(console, 'error').mockImplementation(() => {})
  bridge.restoreData.mockResolvedValue({ restored: true, rows: 1, safetyCopy: null, local })
  await restoreBackup()

  expect(values.get('app-settings')).toBe(settings(['mine', 'kept-track:mine']))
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
})
