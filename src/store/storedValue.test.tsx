// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { syncedStore } from './syncedState.ts'
import { setToastSink } from '@/ui/toasts/toastSink.ts'
import { textList } from './parsers.ts'
import { storedValue, useStored } from './storedValue.ts'

const rows = new Map<string, { value: string; updated_at: string }>()

beforeEach(() => {
  localStorage.clear()
  rows.clear()
  const dbQuery = async (sql: string, [key, value, updated_at]: string[] = []) => {
    if (sql.startsWith('SELECT')) return [...rows].map(([name, row]) => ({ key: name, ...row }))
    rows.set(key!, { value: value!, updated_at: updated_at! })
    return { success: true }
  }
  Object.assign(window, { AppBridge: { dbQuery } })
})

const cups = storedValue({ key: 'cups', fallback: 1, parse: (cup) => Number(cup) || undefined })

test('one hook hears this window, another window and what cannot be read', () => {
  const { result } = renderHook(() => useStored(cups))
  act(() => void result.current[1]((count) => count + 1))
  expect([result.current[0], localStorage.getItem('cups')]).toEqual([2, '2'])
  for (const [text, count] of [
    ['7', 7],
    ['{broken', 7],
  ] as const) {
    localStorage.setItem('cups', text)
    act(() => void window.dispatchEvent(new StorageEvent('storage', { key: 'cups' })))
    expect(result.current[0]).toBe(count)
  }
})

test('a value declared after the pull still joins what the other PC has', async () => {
  localStorage.setItem('herbs', '["mint"]')
  rows.set('state:herbs', { value: '["sage",3]', updated_at: '2024-05-01T08:00:00.000Z' })
  const herbs = storedValue<readonly string[]>({
    key: 'herbs',
    fallback: [],
    parse: textList,
    follows: true,
    merge: (ours, theirs) => [...new Set([...ours, ...theirs])].sort(),
  })
  await vi.waitFor(() => expect(herbs.get()).toEqual(['mint', 'sage']))
  await syncedStore.flush()
  expect(rows.get('state:herbs')?.value).toBe('["mint","sage"]')
  expect(herbs.get()).toBe(herbs.get())
})

test('full storage keeps the old value and is told once', () => {
  const show = vi.fn(() => '')
  setToastSink(show)
  vi.spyOn(console, 'error').mockImplementation(() => {})
  cups.set(3)
  const full = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('full')
  })
  expect([cups.set(4), cups.set(5), cups.get()]).toEqual([false, false, 3])
  expect(show).toHaveBeenCalledOnce()
  full.mockRestore()
})
