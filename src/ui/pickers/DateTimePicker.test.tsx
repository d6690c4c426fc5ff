// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { setToastSink } from '../toasts/toastSink.ts'
import { DateTimePicker, type DateTimePickerProps } from './DateTimePicker.tsx'

afterEach(cleanup)

function show(props: Partial<DateTimePickerProps> = {}) {
  const values: string[] = []
  function Form() {
    const [value, setValue] = useState(props.value ?? '')
    const onChange = (next: string) => {
      values.push(next)
      setValue(next)
    }
    return <DateTimePicker {...props} value={value} onChange={onChange} />
  }
  render(<Form />)
  return { user: userEvent.setup(), values }
}
const button = (name: string | RegExp) => screen.getByRole('button', { name })

test('a picked day is due at five, then without a time, then at a typed time', async () => {
  const { user, values } = show({ value: '2026-03-06T09:00' })
  await user.click(button(/^Due date and time/))
  await user.click(button('Clear'))
  expect(document.activeElement).toBe(button(/^Due date and time/))

  await user.keyboard('{ArrowDown}')
  const day = screen.getAllByRole('button', { name: /^Wednesday/ })[2]!
  await user.click(day)
  await user.click(button('No time'))
  expect(screen.getByText(/^Due Wed, .* · end of day$/)).toBeTruthy()
  const field = screen.getByRole('textbox', { name: 'Type a time' })
  await user.type(field, 'soon{Enter}')
  expect(screen.getByRole('alert')).toBeTruthy()
  await user.type(field, 'er')
  expect(screen.queryByRole('alert')).toBeNull()
  await user.click(button('Done'))
  expect(screen.getByRole('alert')).toBeTruthy()
  expect(field).toHaveProperty('value', 'sooner')
  // What is typed next takes its place.
  await user.keyboard('930')
  await user.click(button('Done'))
  const key = day.dataset.day
  expect(values).toEqual(['', `${key}T17:00`, `${key}T23:59`, `${key}T09:30`])
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('the arrow keys walk the days over the end of a month', async () => {
  const { user, values } = show({ mode: 'date', value: '2026-02-28', autoOpen: true, ariaLabel: 'Day' })
  screen.getByRole('button', { name: 'Saturday, 28 February 2026' }).focus()
  await user.keyboard('{ArrowRight}{PageDown}{End}{Home}{Enter}')
  expect(values).toEqual(['2026-03-30'])
  await user.keyboard('{Escape}')
  expect(document.activeElement).toBe(button(/^Day: /))
})

test.each(['{Escape}', null])('a text that is no time never goes without a word', async (key) => {
  const toast = vi.fn(() => '')
  setToastSink(toast)
  const { user, values } = show({ mode: 'time', value: '23:00', autoOpen: true })
  await user.type(screen.getByRole('textbox', { name: 'Type a time' }), '22h')
  await (key ? user.keyboard(key) : user.click(document.body))
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(toast).toHaveBeenCalledOnce()
  expect(values).toEqual([])
  setToastSink(null)
})

test('a time that is typed over another stays near it', async () => {
  const { user, values } = show({ mode: 'time', value: '23:00', typedNear: 23 * 60 })
  await user.click(button(/^Due date and time/))
  await user.type(screen.getByRole('textbox', { name: 'Type a time' }), '10:30{Enter}')
  expect(values).toEqual(['22:30'])
})
