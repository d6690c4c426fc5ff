// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ActionMenu, normalizeMenuItems } from './ActionMenu.tsx'

const onSelect = vi.fn()
const onChange = vi.fn()
const onClose = vi.fn()
const onPageKey = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  render(
    <div onKeyDown={onPageKey}>
      <ActionMenu
        onClose={onClose}
        items={[
          { label: 'Edit', onSelect },
          { label: 'Send', disabled: true, onSelect },
          { label: 'Snooze', onSelect },
          { label: 'Select', onSelect },
          {
            type: 'segmented',
            label: 'Priority',
            value: 1,
            options: [
              { value: 1, label: 'Low' },
              { value: 2, label: 'High' },
            ],
            onChange,
          },
        ]}
      />
    </div>,
  )
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms))
const open = () => {
  fireEvent.keyDown(screen.getByLabelText('More actions'), { key: 'ArrowDown' })
  pass(20)
}
const press = (key: string) => fireEvent.keyDown(document.activeElement!, { key })
const focused = () => document.activeElement?.textContent

it('shows dividers only between entries', () => {
  const a = { label: 'A' }
  const b = { label: 'B' }
  const items = [
    'divider',
    { label: 'C', hidden: true },
    a,
    'divider',
    'divider',
    null,
    b,
    'divider',
  ] as const
  expect(normalizeMenuItems(items)).toEqual([a, 'divider', b])
})

it('moves by arrows past what is disabled, round both ends, and keeps its keys to itself', () => {
  open()
  onPageKey.mockClear()
  expect(focused()).toBe('Edit')
  press('ArrowDown')
  expect(focused()).toBe('Snooze')
  press('End')
  expect(focused()).toBe('High')
  press('ArrowDown')
  expect(focused()).toBe('Edit')
  press('ArrowUp')
  expect(focused()).toBe('High')
  expect(onPageKey).not.toHaveBeenCalled()
})

it('finds an item by its first letters, anew after a pause', () => {
  open()
  press('s')
  expect(focused()).toBe('Snooze')
  press('e')
  expect(focused()).toBe('Select')
  pass(601)
  press('e')
  expect(focused()).toBe('Edit')
  press('p')
  expect(focused()).toBe('Low')
})

it('gives focus back before it acts', () => {
  open()
  const trigger = screen.getByRole('button', { name: 'More actions' })
  let focusedThen: Element | null = null
  onSelect.mockImplementation(() => (focusedThen = document.activeElement))
  fireEvent.click(screen.getByText('Edit'))
  expect(focusedThen).toBe(trigger)
  expect(onClose).toHaveBeenCalledOnce()
  expect(screen.queryByRole('menu')).toBeNull()
})

it('ignores a disabled item and reports only a new segment', () => {
  open()
  fireEvent.click(screen.getByText('Send'))
  expect(onSelect).not.toHaveBeenCalled()
  fireEvent.click(screen.getByText('Low'))
  expect(onChange).not.toHaveBeenCalled()
  open()
  fireEvent.click(screen.getByText('High'))
  expect(onChange).toHaveBeenCalledExactlyOnceWith(2)
})

it('survives the scrolling that its opening causes, not a later one', () => {
  open()
  fireEvent.scroll(document)
  expect(screen.queryByRole('menu')).not.toBeNull()
  pass(301)
  fireEvent.scroll(document)
  expect(screen.queryByRole('menu')).toBeNull()
})
