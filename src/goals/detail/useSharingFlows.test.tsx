// @vitest-environment happy-dom
import { act, cleanup, renderHook, screen, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { MemoryRouter, useLocation } from 'react-router-dom'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { GoalsProvider, useGoals } from '../goalsStore.tsx'
import { goalSharingState } from '../people/goalPeople.ts'
import { useSharingFlows } from './useSharingFlows.ts'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))
afterEach(cleanup)

const answers = { leave: vi.fn(), shareGoal: vi.fn() }
/** What the page did, in its order. */
let events: string[]

beforeEach(() => {
  events = []
})

async function openFlows(shared: boolean, ready = true) {
  const database = await openPageDatabase()
  await database.query(`INSERT INTO goals (id, title) VALUES ('old', 'Run')`)
  /** As the main process does it: the goal's rows get new ids. */
  const moving = (name: keyof typeof answers) => async (payload: unknown) => {
    events.push(name)
    const answer = answers[name](payload)
    if (answer.ok) await database.query(`UPDATE goals SET id = 'new'`)
    return answer
  }
  Object.assign(window.AppBridge as AppBridge, {
    social: { leave: moving('leave'), shareGoal: moving('shareGoal') },
  })
  const wrapper = ({ children }: { readonly children: ReactNode }) => (
    <GoalsProvider>
      <ToastProvider>
        <ConfirmProvider>
          <MemoryRouter initialEntries={['/goals/old']}>{children}</MemoryRouter>
        </ConfirmProvider>
      </ToastProvider>
    </GoalsProvider>
  )
  const sharing = { ...goalSharingState(shared ? 'old' : null, ready, null), reload: vi.fn() }
  const { result } = renderHook(
    () => ({
      flows: useSharingFlows({
        goal: { id: 'old', title: 'Run' },
        sharing,
        onMoving: (isMoving) => events.push(isMoving ? 'moving' : 'staying'),
        onInvite: vi.fn(),
      }),
      place: useLocation(),
      goals: useGoals((value) => value.goals.map(({ id }) => id)),
    }),
    { wrapper },
  )
  await waitFor(() => expect(result.current.goals).toEqual(['old']))
  return result
}
const press = async (name: string) => act(async () => (await screen.findByRole('button', { name })).click())

test('a shared goal is followed to its new address, which the list knows by then', async () => {
  answers.shareGoal.mockReturnValue({ ok: true, goalId: 'new', oldId: 'old' })
  const page = await openFlows(false)
  act(() => page.current.flows.panel!.onShare())
  await press('Share')
  await waitFor(() =>
    expect(page.current.place).toMatchObject({ pathname: '/goals/new', state: { invite: true } }),
  )
  expect(page.current.goals).toEqual(['new'])
  expect(events).toEqual(['moving', 'shareGoal'])
})

test('a refused request leaves everything as it was and says why', async () => {
  answers.shareGoal.mockReturnValue({ ok: false, error: { code: 'offline', message: 'No network.' } })
  const page = await openFlows(false)
  act(() => page.current.flows.panel!.onShare())
  await press('Share')
  await waitFor(() => expect(events).toEqual(['moving', 'shareGoal', 'staying']))
  expect((await screen.findByRole('alert')).textContent).toContain('No network.')
  expect([page.current.place.pathname, page.current.flows.busy]).toEqual(['/goals/old', false])
})

test('while Grove is paused only a shared goal has a panel of people, which asks nothing of them', async () => {
  expect((await openFlows(true, false)).current.flows.panel).toMatchObject({ shared: true, ready: false })
  cleanup()
  expect((await openFlows(false, false)).current.flows.panel).toBeNull()
})

test.each([
  ['Leave and keep a copy', true, '/goals/new'],
  ['Leave and remove from this PC', false, '/goals'],
])('"%s"', async (button, keepCopy, address) => {
  answers.leave.mockReturnValue({ ok: true, itemId: 'old', goalId: keepCopy ? 'new' : undefined })
  const page = await openFlows(true)
  act(() => page.current.flows.panel!.onLeave())
  await press(button)
  await waitFor(() => expect(page.current.place.pathname).toBe(address))
  expect(answers.leave).toHaveBeenLastCalledWith({ itemId: 'old', keepCopy })
})
