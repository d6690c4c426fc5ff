// @vitest-environment happy-dom
import { cleanup, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test, vi } from 'vitest'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { testTask } from '../testTask.ts'
import { RescheduleDialog } from './RescheduleDialog.tsx'

afterEach(cleanup)

/**
 * Waits until the button appears. It searches the whole page unless a part is given, which is
 * needed where both rows have a button of the same name.
 */
const button = (name: string | RegExp, part: HTMLElement = document.body) =>
  within(part).findByRole('button', { name })

test('a new date that was picked for a task is set, or asked about, also after the next one was picked', async () => {
  const onClose = vi.fn()
  const onSetDue = vi.fn((_task: unknown, _due: string | null) => Promise.resolve(true))
  render(
    <ConfirmProvider>
      <RescheduleDialog
        isOpen
        onClose={onClose}
        tasks={[testTask({ title: 'Rent' }), testTask({ title: 'Tax' })]}
        categoriesByName={new Map()}
        now={new Date()}
        onSetDue={onSetDue}
      />
    </ConfirmProvider>,
  )
  // The rows are looked up once and used in both loops, so they have to remain the same elements
  // while the dialog redraws.
  const rows = screen.getAllByRole('listitem')
  // Both dates are picked before either is set, so the second pick must not discard the first.
  for (const row of rows) {
    await userEvent.click(await button('Pick…', row))
    await userEvent.click(
      await button('Tomorrow', await screen.findByRole('dialog', { name: 'New due date' })),
    )
    await userEvent.click(await button('Done'))
  }
  // Two picked dates are still unset, so closing asks first, and "Keep editing" returns to them.
  await userEvent.click(await button('Close'))
  await userEvent.click(await button('Keep editing'))
  for (const row of rows) await userEvent.click(await button('Set', row))
  expect(onSetDue.mock.calls.map(([, due]) => due !== null)).toEqual([true, true])
  expect(onClose).not.toHaveBeenCalled()
  // With both dates set nothing is pending, and the dialog closes without a question.
  await userEvent.click(await button('Close'))
  expect(onClose).toHaveBeenCalledOnce()
})
