// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test, vi } from 'vitest'
import type { BigRock, RockPlacement } from './planLists.ts'
import { WeekPlannerWizard, type WeekPlannerProps } from './WeekPlanner.tsx'

afterEach(cleanup)

const rocks = ['Offer', 'Covers', 'Contract', 'Archive'].map((title): BigRock => ({
  key: `task-${title}`,
  type: 'task',
  id: title,
  title,
  color: 'blue',
  meta: 'Task · Work',
  minutes: 60,
}))
const slot = { start: new Date('2026-03-02T09:00'), end: new Date('2026-03-02T10:00') }

function open(onApply: WeekPlannerProps['onApply']) {
  const onClose = vi.fn()
  render(
    <WeekPlannerWizard
      isOpen
      onClose={onClose}
      isComingWeek={false}
      lookBack={{ tasksDone: 0, focusMinutes: 90, stepsDone: 0 }}
      candidates={rocks}
      placeAll={(picked) => picked.map((rock) => ({ rock, slot: rock.id === 'Covers' ? null : slot }))}
      onApply={onApply}
    />,
  )
  return onClose
}
const button = (name: string | RegExp) => screen.getByRole<HTMLButtonElement>('button', { name })

test('three rocks at most; a second press and a failed try write nothing twice', async () => {
  const user = userEvent.setup()
  const tries: { placed: readonly RockPlacement[]; resolve: () => void; reject: (error: Error) => void }[] =
    []
  const onClose = open(
    (placed) => new Promise((resolve, reject) => void tries.push({ placed, resolve, reject })),
  )
  await user.click(button('Next'))
  expect(button('Find times').disabled).toBe(true)
  for (const title of ['Contract', 'Covers', 'Offer']) await user.click(button(new RegExp(title)))
  expect(button(/Archive/).disabled).toBe(true)

  await user.click(button('Find times'))
  const put = button('Put them on my calendar')
  fireEvent.click(put)
  fireEvent.click(put)
  expect(tries.map(({ placed }) => placed.map(({ rock }) => rock.id))).toEqual([['Contract', 'Offer']])

  tries[0]!.reject(new Error('disk full'))
  await waitFor(() => expect(put.getAttribute('aria-busy')).toBeNull())
  expect(onClose).not.toHaveBeenCalled()
  fireEvent.click(put)
  tries[1]!.resolve()
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce())
})
