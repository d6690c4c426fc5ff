// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { useRef, useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { closeEvent } from '@bridge/closing.ts'
import { toastSink } from '../toasts/toastSink.ts'
import { ToastProvider } from '../toasts/toasts.tsx'
import { ConfirmProvider } from './confirm.tsx'
import { SavingDialog, type SavingDialogProps } from './SavingDialog.tsx'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))
// Runs the work at once instead of putting it off, and hands back a cancel function that has
// nothing left to do.
vi.mock('@/ui/page/onPaint.ts', () => ({ onPaint: (work: () => void) => (work(), () => undefined) }))

type Answer = { readonly resolve: (value?: unknown) => void; readonly reject: (error?: Error) => void }
/**
 * One entry for each call of `onSave`, in order. A save stays pending until the test settles it by
 * its index.
 */
let answers: Answer[]
const onClose = vi.fn()
const onSave = vi.fn(() => new Promise((resolve, reject) => void answers.push({ resolve, reject })))

/**
 * Closes for real, as a page would, so tests can see the dialog go. `props` is spread last and can
 * replace the defaults above it.
 */
function Form(props: Partial<SavingDialogProps>) {
  const [isOpen, setOpen] = useState(true)
  const field = useRef<HTMLInputElement>(null)
  const close = () => {
    onClose()
    setOpen(false)
  }
  return (
    <SavingDialog
      isOpen={isOpen}
      onClose={close}
      holds={null}
      title="Edit"
      saveLabel="Save"
      onSave={onSave}
      initialFocus={field}
      enterSaves
      {...props}
    >
      <input ref={field} aria-label="Name" />
      <textarea aria-label="Notes" />
    </SavingDialog>
  )
}

const show = (props: Partial<SavingDialogProps> = {}) =>
  render(
    <ToastProvider>
      <Form {...props} />
    </ToastProvider>,
  )

beforeEach(() => {
  vi.useFakeTimers()
  answers = []
  vi.clearAllMocks()
})
// Unmounting comes first, then timers still waiting run out on the fake clock, so none is left for
// the next test.
afterEach(() => {
  cleanup()
  vi.runAllTimers()
  vi.useRealTimers()
})

const save = () => screen.getByRole('button', { name: 'Save' })
/**
 * Five milliseconds on the fake clock also let the promises that `work` has settled run their
 * handlers, and `act` renders what they change.
 */
const settle = (work: () => void) =>
  act(async () => {
    work()
    await vi.advanceTimersByTimeAsync(5)
  })

// Each way is used twice while the first save is still pending, so the second must be ignored. The
// last row sends its key to the body, outside the dialog.
test.each([
  ['a double click', () => fireEvent.click(save())],
  ['Enter in the first field', () => fireEvent.keyDown(screen.getByLabelText('Name'), { key: 'Enter' })],
  ['Ctrl+Enter in another', () => fireEvent.keyDown(screen.getByLabelText('Notes'), ctrlEnter)],
  ['Ctrl+Enter with the focus lost', () => fireEvent.keyDown(document.body, ctrlEnter)],
])('%s saves once and then closes', async (_name, press) => {
  show()
  press()
  press()
  expect(onSave).toHaveBeenCalledOnce()
  expect(onClose).not.toHaveBeenCalled()
  await settle(() => answers[0]!.resolve())
  expect(onClose).toHaveBeenCalledOnce()
  expect(screen.queryByRole('dialog')).toBeNull()
})
/**
 * The table above reads this only inside functions that run after the module has loaded; put
 * straight into a row it would not be initialised yet.
 */
const ctrlEnter = { key: 'Enter', ctrlKey: true }

test('Enter in a text of several lines is a new line', () => {
  show()
  // `fireEvent` answers true when nobody has prevented the default, so a browser would go on to
  // insert the line.
  expect(fireEvent.keyDown(screen.getByLabelText('Notes'), { key: 'Enter' })).toBe(true)
  expect(onSave).not.toHaveBeenCalled()
})

// Three ways to fail. A bare rejection gets one alert. When the save has already told its own
// error, that makes the second alert and nothing is added. An answer of false adds none either.
test('a failed save keeps the text, is told once, and can be tried again', async () => {
  show()
  const notes = screen.getByLabelText<HTMLTextAreaElement>('Notes')
  notes.value = 'half an hour of work'

  fireEvent.click(save())
  await settle(() => answers[0]!.reject(new Error('disk full')))
  expect(screen.getAllByRole('alert')).toHaveLength(1)

  fireEvent.click(save())
  await settle(() => {
    answers[1]!.reject(new Error('disk full'))
    toastSink()!('The disk is full.', 'error')
  })
  expect(screen.getAllByRole('alert')).toHaveLength(2)

  fireEvent.click(save())
  await settle(() => answers[2]!.resolve(false))
  expect(screen.getAllByRole('alert')).toHaveLength(2)

  // False if the field had been replaced by a new one, so this checks the element as well as its
  // text.
  expect(notes.isConnected && notes.value).toBe('half an hour of work')
  expect(onClose).not.toHaveBeenCalled()
})

test('a save that ends after the user has closed the form closes nothing else', async () => {
  show()
  fireEvent.click(save())
  fireEvent.click(screen.getByRole('button', { name: 'Cancel' }))
  await settle(() => answers[0]!.resolve())
  // The one call comes from Cancel; the late success must not add another.
  expect(onClose).toHaveBeenCalledOnce()
})

test('before the last step the button leads on, while Ctrl+Enter saves', () => {
  const onNext = vi.fn()
  show({ next: { label: 'Next', onNext } })
  const next = screen.getByRole('button', { name: 'Next' })
  fireEvent.click(next)
  expect(onNext).toHaveBeenCalledOnce()
  fireEvent.keyDown(next, ctrlEnter)
  expect(onSave).toHaveBeenCalledOnce()
})

test('a form closes at once until something is entered, and then only when its text may go', async () => {
  const backdrop = () => document.querySelector('[data-dialog]')!
  const ways = [
    () => fireEvent.keyDown(screen.getByLabelText('Name'), { key: 'Escape' }),
    () => (fireEvent.mouseDown(backdrop()), fireEvent.click(backdrop())),
    () => fireEvent.click(screen.getByRole('button', { name: 'Close' })),
    () => fireEvent.click(screen.getByRole('button', { name: 'Cancel' })),
  ]
  const form = (holds: string) => (
    <ConfirmProvider>
      <Form holds={holds} />
    </ConfirmProvider>
  )
  for (const leave of ways) {
    onClose.mockClear()
    const shown = render(form(''))
    shown.rerender(form('Call the framer'))
    await settle(leave)
    expect(onClose).not.toHaveBeenCalled()
    await settle(() => fireEvent.click(screen.getByRole('button', { name: 'Keep editing' })))
    expect(onClose).not.toHaveBeenCalled()
    await settle(leave)
    await settle(() => fireEvent.click(screen.getByRole('button', { name: 'Discard' })))
    expect(onClose).toHaveBeenCalledOnce()
    shown.unmount()

    // The same way out of an untouched form asks nothing. The count is two because the spy was
    // last cleared at the top of the loop.
    render(form(''))
    await settle(leave)
    expect(onClose).toHaveBeenCalledTimes(2)
    cleanup()
  }
})

test('a window stays while a form in it is filled, until its text may go', async () => {
  const closeApp = vi.fn(async () => undefined)
  vi.stubGlobal('AppBridge', { invoke: closeApp })
  const form = (holds: string) => (
    <ConfirmProvider>
      <Form holds={holds} />
    </ConfirmProvider>
  )
  // Stands for the window about to close: false means that a listener has prevented it.
  const closes = () => window.dispatchEvent(new Event(closeEvent, { cancelable: true }))
  const shown = render(form(''))
  expect(closes()).toBe(true)
  shown.rerender(form('Call the framer'))
  await settle(() => expect(closes()).toBe(false))
  // A second attempt while the question is open must not ask again: two 'Discard' buttons would
  // make the lookup below throw.
  await settle(() => expect(closes()).toBe(false))
  await settle(() => fireEvent.click(screen.getByRole('button', { name: 'Discard' })))
  expect(onClose).toHaveBeenCalledOnce()
  expect(closeApp).toHaveBeenCalledExactlyOnceWith('close-app')
  expect(screen.queryByRole('dialog')).toBeNull()
  vi.unstubAllGlobals()
})

test('an incomplete form says what it misses instead', () => {
  const onIncomplete = vi.fn()
  show({ canSave: false, onIncomplete })
  fireEvent.keyDown(screen.getByLabelText('Notes'), ctrlEnter)
  expect(onIncomplete).toHaveBeenCalledOnce()
  expect(onSave).not.toHaveBeenCalled()
})
