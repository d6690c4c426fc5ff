// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test, vi } from 'vitest'
import { setToastSink } from '@/ui/toasts/toastSink.ts'
import { forgetUnsavedWords, hasUnsavedWords } from './autosave.ts'
import { lineField } from './lineField.ts'

type Answer = 'saved' | 'refused' | 'told'

const told = vi.fn(() => '')
afterEach(() => {
  cleanup()
  forgetUnsavedWords()
  told.mockClear()
})

/** A field whose lines wait for the test to say what becomes of them. */
function setUp() {
  const useLine = lineField()
  const lines: string[] = []
  const answers: ((answer: Answer) => void)[] = []
  const save = (line: string) => {
    lines.push(line)
    return new Promise((resolve, reject) =>
      answers.push((answer) => {
        if (answer === 'refused') reject(new Error('The disk is full'))
        else resolve(answer === 'saved')
      }),
    )
  }
  function Field({ about }: { readonly about: string }) {
    const { text, setText, onKeyDown } = useLine(save, about)
    return (
      <input
        aria-label="Line"
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={onKeyDown}
      />
    )
  }
  setToastSink(told)
  const open = (about = 'a') => {
    cleanup()
    render(<Field about={about} />)
  }
  open()
  const field = () => screen.getByLabelText<HTMLInputElement>('Line')
  return { useLine, open, lines, answers, field, type: (keys: string) => userEvent.type(field(), keys) }
}

test.each<{ answers: readonly Answer[]; left: string; tells: number }>([
  { answers: ['saved', 'saved'], left: 'Three ', tells: 0 },
  { answers: ['refused', 'saved'], left: 'One Three ', tells: 1 },
  { answers: ['saved', 'refused'], left: 'Two Three ', tells: 1 },
  { answers: ['refused', 'refused'], left: 'One Two Three ', tells: 2 },
  // Who answers false has said why.
  { answers: ['told', 'saved'], left: 'One Three ', tells: 0 },
])('of two quick lines that are $answers, "$left" stands before what is typed on', async (row) => {
  const { lines, answers, field, type } = setUp()
  await type('One{Enter}{Enter}Two{Enter}Three ')
  expect([lines, field().value]).toEqual([['One', 'Two'], 'Three '])
  for (const [index, answer] of row.answers.entries()) answers[index]!(answer)
  await expect.poll(() => [field().value, told.mock.calls.length]).toEqual([row.left, row.tells])
  await type('four{Enter}')
  expect(lines.slice(2)).toEqual([`${row.left}four`])
})

test('a line that something has to be chosen for stays as it is, and holds no window', async () => {
  const useLine = lineField()
  function Field() {
    const { text, setText, onKeyDown } = useLine(() => false)
    return <input value={text} onChange={({ target }) => setText(target.value)} onKeyDown={onKeyDown} />
  }
  render(<Field />)
  const field = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.type(field, 'One{Enter}')
  expect([field.value, hasUnsavedWords()]).toEqual(['One', false])
})

test('a line that comes back to an empty field does not run into the next one', async () => {
  const { answers, field, type } = setUp()
  await type('One{Enter}')
  answers[0]!('refused')
  await expect.poll(() => field().value).not.toBe('')
  await type('Two')
  expect(field().value).toBe('One Two')
})

test('a line that fails while its screen is away comes back to its own field, wherever that has gone', async () => {
  const { useLine, open, answers, field, type } = setUp()
  await type('One{Enter}')
  open('b')
  await type('Other')
  useLine.move('a', 'c')
  answers[0]!('refused')
  await expect.poll(() => told.mock.calls.length).toBe(1)
  expect(field().value).toBe('Other')
  open('c')
  expect(field().value.trim()).toBe('One')
})

test('a window that closes asks for a line until it is saved or given up', async () => {
  const { answers, field, type } = setUp()
  await type('Half a line')
  expect(hasUnsavedWords()).toBe(false)
  await type('{Enter}')
  expect(hasUnsavedWords()).toBe(true)
  answers[0]!('refused')
  await expect.poll(() => field().value).not.toBe('')
  expect(hasUnsavedWords()).toBe(true)
  await type('{Enter}')
  answers[1]!('saved')
  await expect.poll(hasUnsavedWords).toBe(false)
  await type('Again{Enter}')
  answers[2]!('refused')
  await expect.poll(() => field().value).not.toBe('')
  await userEvent.clear(field())
  expect(hasUnsavedWords()).toBe(false)
})
