// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { MemoryRouter, useNavigate } from 'react-router-dom'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useKeyboardPlace } from './useKeyboardPlace.ts'

function Window() {
  const page = useRef<HTMLElement>(null)
  const navigate = useNavigate()
  const [rows, setRows] = useState(['1', '2', '3', '4', '5'])
  const [dialog, setDialog] = useState<'closed' | 'open' | 'saved'>('closed')
  useKeyboardPlace(page)
  return (
    <>
      <button onClick={() => void navigate('/tasks')}>Tasks</button>
      <main ref={page} tabIndex={-1}>
        <ul>
          {rows.map((row) => (
            <li key={row}>
              <button onClick={() => setRows((all) => all.filter((one) => one !== row))}>{row}</button>
              <button>Start {row}</button>
            </li>
          ))}
        </ul>
        {dialog !== 'saved' && <button onClick={() => setDialog('open')}>Edit</button>}
        <button>More</button>
      </main>
      {dialog === 'open' &&
        createPortal(
          <div>
            <button onClick={() => setDialog('closed')}>Close</button>
            <button onClick={() => setDialog('saved')}>Save</button>
          </div>,
          document.body,
        )}
    </>
  )
}

beforeEach(() => {
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(10)
  render(
    <MemoryRouter>
      <Window />
    </MemoryRouter>,
  )
})
afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
})

const button = (name: string) => screen.getByRole('button', { name })
const pressEnter = (element: HTMLElement) => {
  act(() => element.focus())
  fireEvent.keyDown(element, { key: 'Enter' })
  fireEvent.click(element)
  fireEvent.keyUp(document.activeElement ?? document.body, { key: 'Enter' })
}

test('a page that was opened by key takes the focus, one that was pressed does not', () => {
  fireEvent.pointerDown(button('Tasks'))
  act(() => button('Tasks').focus())
  fireEvent.click(button('Tasks'))
  expect(document.activeElement).toBe(button('Tasks'))
  cleanup()

  render(
    <MemoryRouter>
      <Window />
    </MemoryRouter>,
  )
  pressEnter(button('Tasks'))
  expect(document.activeElement).toBe(screen.getByRole('main'))
})

test.each([
  ['1', '2'],
  ['4', '5'],
  ['5', '4'],
])('where the pressed control goes away, the next one takes its place: %s, %s', (pressed, next) => {
  pressEnter(button(pressed))
  expect(document.activeElement).toBe(button(next))
})

test.each([
  ['Close', 'Edit'],
  ['Save', 'More'],
])('where a window goes away with its "%s", the place that opened it is next: %s', (pressed, next) => {
  pressEnter(button('Edit'))
  pressEnter(button(pressed))
  expect(document.activeElement).toBe(button(next))
})
