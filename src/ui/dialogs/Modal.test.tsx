// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { useEffect } from 'react'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { ActionMenu } from '../menus/ActionMenu.tsx'
import { ConfirmProvider, useConfirm, type Confirm } from './confirm.tsx'
import { dialogLayers } from './dialogLayers.ts'
import { Modal, resolveModalSize } from './Modal.tsx'
import { usePopover } from '../menus/usePopover.ts'

beforeEach(() => {
  // Nothing has a size in this environment, and what has none cannot be reached by Tab.
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(10)
})
// Each dialog must have taken its layer away as it went. `dialogLayers` outlives a test, so one
// left behind would reach the next.
afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
  expect(dialogLayers).toEqual([])
})

/**
 * Keys go to whatever has the focus, as in a browser, so a test also notices when the focus is in
 * the wrong place.
 */
const press = (key: string, options = {}) =>
  fireEvent.keyDown(document.activeElement ?? document.body, { key, ...options })
/**
 * Waits 20 ms of real time inside `act`, so that what is put off for a moment, and the rendering
 * it causes, is done before the next step.
 */
const rest = () => act(() => new Promise((resolve) => setTimeout(resolve, 20)))

/**
 * Filled by `Asker`, as the hook can only be called in a component while the tests ask from
 * outside.
 */
let confirm: Confirm
function Asker() {
  const ask = useConfirm()
  useEffect(() => {
    confirm = ask
  }, [ask])
  return null
}

// A given size wins over a width. A width of 500 gives 'md', '640px' gives 'lg', and 900 gives
// 'lg' with a `maxWidth` of its own.
it.each([
  [undefined, undefined, { size: 'md' }],
  [undefined, 500, { size: 'md' }],
  [undefined, '640px', { size: 'lg' }],
  [undefined, 900, { size: 'lg', style: { maxWidth: 900 } }],
  ['sm', 900, { size: 'sm' }],
])('size %s, width %s', (size, width, expected) => {
  expect(resolveModalSize(size, width)).toEqual(expected)
})

describe('a dialog', () => {
  it('takes focus, keeps Tab inside and gives focus back', () => {
    const page = (open: boolean) => (
      <>
        <button>Opener</button>
        <Modal isOpen={open} onClose={() => undefined} title="Edit">
          <input aria-label="Name" autoFocus />
          <button>Save</button>
        </Modal>
      </>
    )
    const { rerender } = render(page(false))
    const opener = screen.getByText('Opener')
    opener.focus()
    rerender(page(true))
    // Not the close button, though it comes first: a dialog that already contains the focus leaves
    // it where `autoFocus` has put it.
    expect(document.activeElement).toBe(screen.getByLabelText('Name'))
    // Save is the last stop and the close button in the header the first, so Tab goes round the
    // end and Shift+Tab back.
    screen.getByText('Save').focus()
    press('Tab')
    expect(document.activeElement).toBe(screen.getByLabelText('Close'))
    press('Tab', { shiftKey: true })
    expect(document.activeElement).toBe(screen.getByText('Save'))
    rerender(page(false))
    expect(document.activeElement).toBe(opener)
  })

  it('closes by a click on the backdrop, not by a selection dragged out', () => {
    const onClose = vi.fn()
    render(<Modal isOpen onClose={onClose} title="Edit" />)
    const dialog = screen.getByRole('dialog')
    const backdrop = dialog.parentElement!
    // Like a selection that starts in the box and ends beside it: the press was not on the
    // backdrop, so the click that arrives there must not count.
    fireEvent.mouseDown(dialog)
    fireEvent.click(backdrop)
    expect(onClose).not.toHaveBeenCalled()
    fireEvent.mouseDown(backdrop)
    fireEvent.click(backdrop)
    expect(onClose).toHaveBeenCalledOnce()
  })

  it('leaves the caret where it was when a press beside it does not close it', () => {
    render(
      <Modal isOpen onClose={() => undefined} title="Edit">
        <button>Back</button>
        <input aria-label="Name" autoFocus />
      </Modal>,
    )
    const backdrop = screen.getByRole('dialog').parentElement!
    // The press remembers the focused field before the blur, and the click gives the focus back.
    // 'Back' stands first, so merely focusing the first element would fail here.
    fireEvent.mouseDown(backdrop)
    // As the browser does.
    screen.getByLabelText('Name').blur()
    fireEvent.click(backdrop)
    expect(document.activeElement).toBe(screen.getByLabelText('Name'))
  })

  it('keeps the page still until the last one closes', () => {
    // A value of its own, to show that it is restored. The dialog that comes first also closes
    // first, so one that simply put back what it had found would free the page too early.
    document.body.style.overflow = 'scroll'
    const pair = (first: boolean, second: boolean) => (
      <>
        <Modal isOpen={first} onClose={() => undefined} />
        <Modal isOpen={second} onClose={() => undefined} />
      </>
    )
    const { rerender } = render(pair(true, true))
    rerender(pair(false, true))
    expect(document.body.style.overflow).toBe('hidden')
    rerender(pair(false, false))
    expect(document.body.style.overflow).toBe('scroll')
  })
})

// The menu lies over the editor, and later the question does; each Escape may reach the topmost
// one only.
it('closes one thing with one Escape', async () => {
  const closeEditor = vi.fn()
  render(
    <ConfirmProvider>
      <Asker />
      <Modal isOpen onClose={closeEditor} title="Editor">
        <ActionMenu items={[{ label: 'Copy' }]} />
      </Modal>
    </ConfirmProvider>,
  )
  fireEvent.click(screen.getByLabelText('More actions'))
  await rest()
  press('Escape')
  expect(screen.queryByRole('menu')).toBeNull()
  expect(closeEditor).not.toHaveBeenCalled()

  let answer: Promise<boolean>
  act(() => void (answer = confirm({ title: 'Sure?' })))
  press('Escape')
  await expect(answer!).resolves.toBe(false)
  await rest()
  expect(closeEditor).not.toHaveBeenCalled()

  press('Escape')
  expect(closeEditor).toHaveBeenCalledOnce()
})

it('leaves a popover open while a dialog above it takes the Escape', () => {
  const closeDialog = vi.fn()
  // The dialog is a child of the popover in React, but its portal puts it in the body, outside the
  // element `ref` points to.
  function Page({ dialog }: { readonly dialog: boolean }) {
    const { open, setOpen, ref, triggerRef } = usePopover()
    return (
      <div ref={ref}>
        <button ref={triggerRef} onClick={() => setOpen(!open)}>
          Bell
        </button>
        {open && <p>Messages</p>}
        <Modal isOpen={dialog} onClose={closeDialog} />
      </div>
    )
  }
  const { rerender } = render(<Page dialog={false} />)
  fireEvent.click(screen.getByText('Bell'))
  rerender(<Page dialog />)
  press('Escape')
  expect(closeDialog).toHaveBeenCalledOnce()
  expect(screen.queryByText('Messages')).not.toBeNull()
  rerender(<Page dialog={false} />)
  press('Escape')
  expect(screen.queryByText('Messages')).toBeNull()
  expect(document.activeElement).toBe(screen.getByText('Bell'))
})

describe('questions', () => {
  beforeEach(() => {
    render(
      <ConfirmProvider>
        <Asker />
      </ConfirmProvider>,
    )
  })

  it('come one after another, each with its own answer', async () => {
    const answers: unknown[] = []
    // All three are asked before any is answered, so the later ones have to wait their turn.
    act(() => {
      for (const title of ['A', 'B', 'C']) void confirm({ title }).then((yes) => answers.push([title, yes]))
    })
    for (const [title, button] of [
      ['A', 'Confirm'],
      ['B', 'Cancel'],
      ['C', 'Confirm'],
    ] as const) {
      expect(screen.getByRole('dialog', { name: title })).toBeTruthy()
      fireEvent.click(screen.getByText(button))
      await rest()
    }
    expect(answers).toEqual([
      ['A', true],
      ['B', false],
      ['C', true],
    ])
  })

  it('want the word typed', () => {
    act(() => void confirm({ title: 'Erase?', typeToConfirm: 'delete' }))
    const button = screen.getByText('Confirm').closest('button')!
    const type = (value: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value } })
    type('delet')
    expect(button.disabled).toBe(true)
    type(' Delete ')
    expect(button.disabled).toBe(false)
  })

  // When the alternative loses nothing, the 'danger' confirmation is the red one. When it does,
  // the confirmation turns 'secondary' and the alternative is red. The looks are read from the
  // class names, and with the header hidden there is no close button among the buttons.
  it.each([
    [false, 'Yes', 'danger'],
    [true, 'Other', 'losing'],
  ])('have one red answer, the one that loses something, and it comes last (%s)', (loses, red, look) => {
    const alternative = { label: 'Other', loses, onSelect: vi.fn() }
    act(() => void confirm({ title: 'Sure?', tone: 'danger', confirmLabel: 'Yes', alternative }))
    const coloured = screen.getAllByRole('button').filter(({ className }) => !className.includes('secondary'))
    expect(coloured.map(({ textContent, className }) => [textContent, className.includes(look)])).toEqual([
      [red, true],
    ])
    expect(screen.getAllByRole('button').at(-1)).toBe(coloured[0])
  })

  it('run an alternative with its choice and answer false', async () => {
    const onSelect = vi.fn()
    let answer: Promise<boolean>
    act(() => {
      answer = confirm({
        title: 'Delete?',
        alternative: { label: 'Move', onSelect, choices: [{ value: 'home', label: 'Home' }] },
      })
    })
    const move = screen.getByText('Move').closest('button')!
    // Nothing is chosen yet. 'Move to' below is the label used when the alternative brings none.
    expect(move.disabled).toBe(true)
    fireEvent.change(screen.getByLabelText('Move to'), { target: { value: 'home' } })
    fireEvent.click(move)
    await expect(answer!).resolves.toBe(false)
    expect(onSelect).toHaveBeenCalledExactlyOnceWith('home')
  })
})
