// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { countFilters, defaultTaskWindowPrefs, filterOf, useTaskWindowPrefs } from './taskWindowPrefs.ts'

const open = (name: string) => renderHook(() => useTaskWindowPrefs(name)).result
const read = (name: string) => open(name).current[0]

test('each window keeps its own settings, and what no version knows falls back', () => {
  localStorage.setItem('task_window_prefs_v2', 'not json')
  expect(read('Work')).toEqual(defaultTaskWindowPrefs)

  const [work, home] = [open('Work'), open('Home')]
  act(() => work.current[1]({ view: 'list', priority: 2 }))
  act(() => home.current[1]({ sort: 'due', reversed: true }))
  expect(read('Work')).toMatchObject({ view: 'list', priority: 2, sort: 'smart' })
  expect(read('constructor')).toEqual(defaultTaskWindowPrefs)

  localStorage.setItem('task_window_prefs_v2', '{"Work":{"view":"timeline","sort":"due"}}')
  expect(read('Work')).toEqual({ ...defaultTaskWindowPrefs, sort: 'due' })
})

test('the board shows every status and does not count that filter', () => {
  const list = { ...defaultTaskWindowPrefs, view: 'list', status: 'completed', due: 'today' } as const
  const board = { ...list, view: 'board' } as const
  expect([countFilters(list), filterOf(list, '').status]).toEqual([2, 'completed'])
  expect([countFilters(board), filterOf(board, '').status]).toEqual([1, 'all'])
})
