// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterEach, expect, test } from 'vitest'
import { InlineField } from './InlineField.tsx'

afterEach(cleanup)

test.each([
  ['{Enter}', ['Run far']],
  ['{Escape}', [null]],
  ['{Tab}', ['Run far']],
])('%s answers once, although the field then loses the focus', async (key, expected) => {
  const answers: (string | null)[] = []
  function Words() {
    const [isEditing, setIsEditing] = useState(true)
    const done = (text: string | null) => {
      answers.push(text)
      setIsEditing(false)
    }
    return isEditing ? <InlineField value="Run" onDone={done} /> : <button type="button">Run</button>
  }
  render(<Words />)
  await userEvent.type(screen.getByRole('textbox'), ` far${key}`)
  await userEvent.click(screen.getByRole('button'))
  expect(answers).toEqual(expected)
})
