// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter } from 'react-router-dom'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import type { SharedMember } from '@bridge/grove.ts'
import { emptyGroveLists, GroveContext, noGrove } from './groveStore.tsx'
import { InviteSheet, type InviteSheetProps } from './InviteSheet.tsx'

/**
 * Five friends are enough to tick three and still have some left over whose boxes must lock.
 */
const names = ['Ada', 'Bo', 'Cy', 'Di', 'Ed']
const people = names.map((name) => ({
  userId: name,
  name,
  about: null,
  status: 'accepted' as const,
  snapshot: null,
  since: null,
}))
const social = { shareHabit: vi.fn(), invite: vi.fn() }
const onClose = vi.fn()

beforeEach(() => {
  // Resets the answers as well as the recorded calls, so each test has to set the answers it
  // needs.
  vi.resetAllMocks()
  vi.stubGlobal('AppBridge', { social } as unknown as AppBridge)
})
afterEach(() => {
  cleanup()
  vi.unstubAllGlobals()
})

const habit = { id: 'read', title: 'Read', shared_habit_id: null }
function open(props: Pick<InviteSheetProps, 'goal' | 'habit' | 'members'>) {
  // The same people stand in both lists because only friends both ways can be invited. The rest of
  // the value comes from `noGrove`.
  const grove = { ...noGrove, lists: { ...emptyGroveLists, following: people, followers: people } }
  render(
    <MemoryRouter>
      <GroveContext value={grove}>
        <InviteSheet
          isOpen
          onClose={onClose}
          {...(props as Pick<InviteSheetProps, 'members'> & { habit: typeof habit })}
        />
      </GroveContext>
    </MemoryRouter>,
  )
  return userEvent.setup()
}
/**
 * Throws when there is no such box, so a test that expects a box to be absent has to use
 * `queryByRole`.
 */
const box = (name: string) => screen.getByRole<HTMLInputElement>('checkbox', { name: `Invite ${name}` })

test('a habit becomes a shared one with the first invitation, for three friends at most', async () => {
  social.shareHabit.mockResolvedValue({ ok: true, itemId: 'item' })
  social.invite.mockResolvedValue({ ok: true, results: [{ userId: 'Ada', status: 'invited' }] })
  const user = open({ habit })
  for (const name of ['Ada', 'Bo', 'Cy']) await user.click(box(name))
  // With three ticked, the boxes that are not ticked lock, but a ticked one stays open. Otherwise
  // nobody could change their choice once the limit is reached.
  expect([box('Di').disabled, box('Cy').disabled]).toEqual([true, false])
  await user.click(box('Cy'))
  await user.click(screen.getByRole('button', { name: 'Invite 2 friends' }))
  // The habit has no shared id yet, so it is shared first, and the `item` id from that answer is
  // what the invitation carries.
  expect(social.shareHabit).toHaveBeenCalledWith({ habitId: 'read' })
  expect(social.invite).toHaveBeenCalledWith({ itemId: 'item', userIds: ['Ada', 'Bo'] })
  expect(onClose).toHaveBeenCalled()
})

test('who could not be invited to a goal is named with the reason, and the sheet stays', async () => {
  social.invite.mockResolvedValue({
    ok: true,
    results: [
      { userId: 'Ada', error: 'limit' },
      { userId: 'Di', error: 'blocked' },
    ],
  })
  const member = (userId: string, status: SharedMember['status']) => ({ userId, status }) as SharedMember
  // Bo's open invitation and the five active members take six places of eight, which leaves two.
  // Di declined, so she takes none and can be asked again.
  const user = open({
    goal: { title: 'Run', shared_id: 'run' },
    members: [
      member('Bo', 'invited'),
      member('Di', 'declined'),
      ...['1', '2', '3', '4', '5'].map((id) => member(id, 'active')),
    ],
  })
  expect(screen.queryByRole('checkbox', { name: 'Invite Bo' })).toBeNull()
  expect(screen.getByText('2 places left.')).toBeTruthy()
  await user.click(box('Ada'))
  await user.click(box('Di'))
  await user.click(screen.getByRole('button', { name: 'Invite 2 friends' }))
  // The sentences follow the order of the results. `limit` has wording of its own, while `blocked`
  // gets the general one, which does not tell the reader that they were blocked.
  expect(screen.getByRole('alert').textContent).toBe(
    'Ada: A shared goal holds 8 people. Di: Could not invite.',
  )
  // The goal already has a shared id, so nothing is shared anew, and the sheet stays open to show
  // the message.
  expect([social.shareHabit.mock.calls, onClose.mock.calls]).toEqual([[], []])
})
