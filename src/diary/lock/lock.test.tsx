// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { DiaryLockScreen } from './DiaryLockScreen.tsx'
import { ProtectDiaryDialog } from './ProtectDiaryDialog.tsx'

afterEach(cleanup)

const key = (pressed: string, more = {}) => fireEvent.keyDown(document.body, { key: pressed, ...more })
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name })

test('the PIN pad takes four to eight digits from keys and buttons', async () => {
  const onUnlock = vi.fn(async (pin: string) => pin === '12345678')
  render(<DiaryLockScreen onUnlock={onUnlock} onRecover={vi.fn()} />)
  key('Backspace')
  for (const digit of '123') key(digit)
  key('Enter')
  expect(onUnlock).not.toHaveBeenCalled()
  expect(button('Open').disabled).toBe(true)
  key('4', { ctrlKey: true })
  fireEvent.click(button('9'))
  fireEvent.click(button('Open'))
  await screen.findByText("That PIN didn't work. Try again.")
  screen.getByLabelText('0 digits entered')
  for (const digit of '123456789') key(digit)
  key('Enter')
  await waitFor(() => expect(onUnlock).toHaveBeenLastCalledWith('12345678'))
})

test('the recovery code stays until it is kept; a failure leaves the form usable', async () => {
  const onClose = vi.fn()
  const onDone = vi.fn()
  const onCreate = vi.fn<(pin: string) => Promise<string>>()
  onCreate.mockRejectedValueOnce(new Error('disk')).mockResolvedValue('ABCD-EFGH')
  render(<ProtectDiaryDialog isOpen onClose={onClose} onCreate={onCreate} onDone={onDone} />)
  fireEvent.click(button('Choose a PIN'))
  const type = (label: string, value: string) =>
    fireEvent.change(screen.getByLabelText(label), { target: { value } })
  type('PIN', '12a34')
  const enterSends = (label: string) => fireEvent.keyDown(screen.getByLabelText(label), { key: 'Enter' })
  expect(enterSends('PIN')).toBe(false)
  expect(document.activeElement).toBe(screen.getByLabelText('Repeat PIN'))
  type('Repeat PIN', '1235')
  expect([enterSends('PIN'), enterSends('Repeat PIN')]).toEqual([true, true])
  fireEvent.click(button('Lock my diary'))
  await screen.findByText("The two PINs don't match.")
  type('Repeat PIN', '1234')
  fireEvent.click(button('Lock my diary'))
  await screen.findByText(/Nothing was changed/)
  fireEvent.click(button('Lock my diary'))
  await screen.findByText('ABCD-EFGH')
  expect(document.activeElement).toBe(button('Copy'))
  key('Escape')
  fireEvent.click(button('Close'))
  expect(onClose).not.toHaveBeenCalled()
  expect(button('Done').disabled).toBe(true)
  fireEvent.click(screen.getByRole('checkbox'))
  fireEvent.click(button('Done'))
  expect(onDone).toHaveBeenCalledOnce()
})
