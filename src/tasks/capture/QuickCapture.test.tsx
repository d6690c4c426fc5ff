// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test } from 'vitest'
import { QuickCaptureBar, type QuickCapture } from './QuickCapture.tsx'

afterEach(async () => {
  const field = screen.queryByLabelText('Quick add a task')
  if (field) await userEvent.clear(field)
  cleanup()
})

function renderBar() {
  const captures: { readonly capture: QuickCapture; readonly finish: (isAdded: boolean) => void }[] = []
  render(
    <QuickCaptureBar
      categories={[]}
      category=""
      onCategoryChange={() => undefined}
      onSubmit={(capture) => new Promise((finish) => captures.push({ capture, finish }))}
    />,
  )
  return { captures, field: screen.getByLabelText<HTMLInputElement>('Quick add a task') }
}

test('Enter twice adds once, also while the first is still being saved', async () => {
  const { captures, field } = renderBar()
  await userEvent.type(field, 'Buy bread{Enter}{Enter}Call{Shift>}{Enter}{/Shift}')
  expect(captures.map(({ capture }) => [capture.title, capture.toFocus])).toEqual([
    ['Buy bread', false],
    ['Call', true],
  ])
})

test('a text that could not be saved comes back, before what was typed since', async () => {
  const { captures, field } = renderBar()
  await userEvent.type(field, 'Buy bread tomorrow{Enter}and butter')
  captures[0]?.finish(false)
  await expect.poll(() => field.value).toBe('Buy bread tomorrow and butter')
})

test('half a sentence outlives a look at another page, in memory alone', async () => {
  const { captures, field } = renderBar()
  await userEvent.type(field, 'Buy bread{Enter}Ask Ada about')
  cleanup()
  // What fails to be saved meanwhile comes back too.
  captures[0]?.finish(false)
  const later = renderBar().field
  await expect.poll(() => later.value).toBe('Buy bread Ask Ada about')
  expect(
    [...Object.values({ ...localStorage }), ...Object.values({ ...sessionStorage })].join(),
  ).not.toContain('Ada')
})
