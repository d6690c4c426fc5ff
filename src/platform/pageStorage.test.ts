import { afterEach, expect, test, vi } from 'vitest'
import { keepSpareRoom, onStorageFull, readStored, writeStored } from './pageStorage.ts'

afterEach(() => vi.unstubAllGlobals())

/** Page storage that ends at so many characters. */
function storageOf(room: number): void {
  const values = new Map<string, string>()
  const setItem = (key: string, value: string) => {
    const others = [...values].filter(([name]) => name !== key)
    const used = [...others, [key, value]].reduce((sum, entry) => sum + entry.join('').length, 0)
    if (used > room) throw new Error('QuotaExceededError')
    values.set(key, value)
  }
  const localStorage = {
    getItem: (key: string) => values.get(key) ?? null,
    setItem,
    removeItem: (key: string) => void values.delete(key),
  }
  vi.stubGlobal('window', { localStorage })
}

test('full storage refuses a large value aloud and still takes the steps of a session', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  storageOf(20_000)
  keepSpareRoom()
  const full = vi.fn()
  onStorageFull(full)
  expect(writeStored('photo', 'x'.repeat(11_900))).toBe(true)
  expect(writeStored('photos', 'x'.repeat(5000))).toBe(false)
  expect([full.mock.calls.length, readStored('photos')]).toEqual([1, null])

  for (let step = 0; step < 10; step++) expect(writeStored(`focus_step_${step}`, 'x'.repeat(300))).toBe(true)
  // Small values leave the rest of the spare room to the ones that follow.
  expect(writeStored('photos', 'x'.repeat(3000))).toBe(false)
  expect(writeStored('focus_mode', 'paused')).toBe(true)
  expect(full).toHaveBeenCalledTimes(2)
})
