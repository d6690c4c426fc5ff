// @vitest-environment happy-dom
import { act, cleanup, renderHook, screen, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { MemoryRouter, Route, Routes, useLocation, useParams } from 'react-router-dom'
import { afterEach, expect, test, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { GoalsProvider } from '../goalsStore.tsx'
import { goalSharingState } from '../people/goalPeople.ts'
import { useOpenGoal } from './useOpenGoal.ts'
import { useSharingFlows } from './useSharingFlows.ts'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))
afterEach(cleanup)

type PageOptions = { readonly isShared?: boolean; readonly ready?: boolean; readonly refusal?: object }

/** A goal's page in front of what the main process does to the goal's rows. */
async function openPage({ isShared = false, ready = true, refusal }: PageOptions = {}) {
  const { query, store } = await openPageDatabase()
  const { sharedGoals } = store
  await query(`INSERT INTO goals (id, title) VALUES ('run', 'Run')`)
  const opened = isShared ? sharedGoals.shareGoalLocal('run')!.goalId : 'run'
  const social = {
    shareGoal: async ({ goalId }: { goalId: string }) =>
      refusal ?? { ok: true, ...sharedGoals.shareGoalLocal(goalId) },
    leave: async ({ itemId, keepCopy }: { itemId: string; keepCopy: boolean }) => {
      if (keepCopy) sharedGoals.keepSharedCopy(itemId)
      else sharedGoals.dropShared(itemId)
      return { ok: true }
    },
  }
  Object.assign(window.AppBridge as AppBridge, { social })
  let address = ''
  const Address = () => {
    address = useLocation().pathname
    return null
  }
  const wrapper = ({ children }: { readonly children: ReactNode }) => (
    <GoalsProvider>
      <ToastProvider>
        <ConfirmProvider>
          <MemoryRouter initialEntries={[`/goals/${opened}`]}>
            <Address />
            <Routes>
              <Route path="/goals" element={null} />
              <Route path="/goals/:id" element={children} />
            </Routes>
          </MemoryRouter>
        </ConfirmProvider>
      </ToastProvider>
    </GoalsProvider>
  )
  const onInvite = vi.fn()
  const { result } = renderHook(
    () => {
      const { id = '' } = useParams()
      const goal = useOpenGoal(id).rows?.goal
      const sharing = { ...goalSharingState(goal?.shared_id ?? null, ready, null), reload: vi.fn() }
      return { goal, flows: useSharingFlows({ goal: { id, title: 'Run' }, sharing, onInvite }) }
    },
    { wrapper },
  )
  await waitFor(() => expect(result.current.goal?.id).toBe(opened))
  return {
    shown: () => result.current,
    onInvite,
    address: () => address,
    goalIds: () => store._all<{ id: string }>('SELECT id FROM goals').map(({ id }) => `/goals/${id}`),
  }
}
const press = async (name: string) => act(async () => (await screen.findByRole('button', { name })).click())

test('the page of a goal that is shared goes on as that of the shared one, and friends can be invited', async () => {
  const { shown, address, goalIds, onInvite } = await openPage()
  act(() => shown().flows.panel!.onShare())
  await press('Share')
  await waitFor(() => expect(shown().goal?.shared_id).toBeTruthy())
  expect([address()]).toEqual(goalIds())
  expect(onInvite).toHaveBeenCalledOnce()
})

test('a refused request leaves everything as it was and says why', async () => {
  const refusal = { ok: false, error: { code: 'offline', message: 'No network.' } }
  const { shown, address, onInvite } = await openPage({ refusal })
  act(() => shown().flows.panel!.onShare())
  await press('Share')
  expect((await screen.findByRole('alert')).textContent).toContain('No network.')
  expect([address(), shown().flows.busy]).toEqual(['/goals/run', false])
  expect(onInvite).not.toHaveBeenCalled()
})

test('while Grove is paused only a shared goal has a panel of people, which asks nothing of them', async () => {
  const shared = await openPage({ isShared: true, ready: false })
  expect(shared.shown().flows.panel).toMatchObject({ shared: true, ready: false })
  cleanup()
  expect((await openPage({ ready: false })).shown().flows.panel).toBeNull()
})

test.each([
  ['Leave and keep a copy', 1],
  ['Leave and remove from this PC', 0],
])('"%s"', async (button, left) => {
  const { shown, address, goalIds } = await openPage({ isShared: true })
  const before = address()
  act(() => shown().flows.panel!.onLeave())
  await press(button)
  await waitFor(() => expect(address()).not.toBe(before))
  expect(goalIds()).toHaveLength(left)
  expect(address()).toBe(goalIds()[0] ?? '/goals')
})
