// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useRef, useState } from 'react'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { menuRule } from './placement.ts'
import { Popover } from './Popover.tsx'

const rule = menuRule('start')

function Page() {
  const [open, setOpen] = useState(false)
  const trigger = useRef<HTMLButtonElement>(null)
  return (
    <>
      <button ref={trigger} onClick={() => setOpen(!open)}>
        Trigger
      </button>
      <input aria-label="Elsewhere" />
      <p>Words</p>
      {open && (
        <Popover role="dialog" aria-label="Card" anchor={trigger} rule={rule} onClose={() => setOpen(false)}>
          <button>Inside</button>
        </Popover>
      )}
    </>
  )
}

beforeEach(() => void render(<Page />))
afterEach(cleanup)

const opened = async () => {
  const user = userEvent.setup()
  await user.click(screen.getByText('Trigger'))
  const card = screen.getByRole('dialog')
  expect(document.activeElement).toBe(card)
  await user.click(screen.getByText('Inside'))
  return { user, card }
}

type User = ReturnType<typeof userEvent.setup>
test.each([
  ['Escape', 'Trigger', (user: User) => user.keyboard('{Escape}')],
  ['its trigger', 'Trigger', (user: User) => user.click(screen.getByText('Trigger'))],
  ['a press on a field', 'Elsewhere', (user: User) => user.click(screen.getByLabelText('Elsewhere'))],
] as const)('closed by %s the focus is on "%s"', async (_how, focused, close) => {
  const { user, card } = await opened()
  await close(user)
  expect(card.isConnected).toBe(false)
  const { activeElement } = document
  expect(activeElement?.getAttribute('aria-label') ?? activeElement?.textContent).toBe(focused)
})
