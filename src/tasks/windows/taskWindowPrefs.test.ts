import { beforeEach, expect, test, vi } from 'vitest'
import { countFilters, defaultTaskWindowPrefs, filterOf, taskWindowPrefs } from './taskWindowPrefs.ts'

const storage = new Map<string, string>()
beforeEach(() => {
  storage.clear()
  vi.stubGlobal('window', {
    localStorage: {
      getItem: (key: string) => storage.get(key) ?? null,
      setItem: (key: string, text: string) => storage.set(key, text),
    },
  })
})

test('each window keeps its own settings, and what no version knows falls back', () => {
  taskWindowPrefs.write('Work', { ...defaultTaskWindowPrefs, view: 'list', priority: 2 })
  taskWindowPrefs.write('Home', { ...defaultTaskWindowPrefs, sort: 'due', reversed: true })
  expect(taskWindowPrefs.read('Work')).toMatchObject({ view: 'list', priority: 2, sort: 'smart' })
  expect(taskWindowPrefs.read('constructor')).toEqual(defaultTaskWindowPrefs)

  storage.set('task_window_prefs_v2', '{"Work":{"view":"timeline","sort":"due"}}')
  expect(taskWindowPrefs.read('Work')).toEqual({ ...defaultTaskWindowPrefs, sort: 'due' })
  storage.set('task_window_prefs_v2', 'not json')
  expect(taskWindowPrefs.read('Work')).toEqual(defaultTaskWindowPrefs)
})

test('the board shows every status and does not count that filter', () => {
  const list = { ...defaultTaskWindowPrefs, view: 'list', status: 'completed', due: 'today' } as const
  const board = { ...list, view: 'board' } as const
  expect([countFilters(list), filterOf(list, '').status]).toEqual([2, 'completed'])
  expect([countFilters(board), filterOf(board, '').status]).toEqual([1, 'all'])
})
