// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import type { GroveCard, GroveStatus } from '@bridge/status.ts'
import { AccountContext, useAccount } from '@/account/accountStore.tsx'
import { groveStatusDefault } from '@/platform/index.ts'
import { ProfileProvider } from '@/settings/profile.tsx'
import { defaultSettings, settingsValue } from '@/settings/settings.ts'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { dismissedNews } from './dismissedNews.ts'
import { GroveProvider } from './GroveProvider.tsx'
import { useGrove } from './groveStore.tsx'

// Both steps undo what a test leaves behind: the rendered tree, and the `AppBridge` global that
// `openPage` stubs. Without them the next test could find the old page's text or talk to the old
// mocks.
afterEach(() => {
  cleanup()
  vi.unstubAllGlobals()
})

/**
 * The minute goes into the timestamp as it is, so it needs two digits: 11 gives
 * `2026-03-11T10:11:00.000Z`. Two calls that differ just in the minute make statuses that differ
 * in nothing but `lastRefreshedAt`.
 */
const statusOf = (userId: string, minute: number, counts = groveStatusDefault.counts): GroveStatus => ({
  ...groveStatusDefault,
  state: 'ready',
  me: { userId, displayName: userId } as GroveCard,
  counts,
  lastRefreshedAt: `2026-03-11T10:${minute}:00.000Z`,
})
const friendOf = (userId: string) => ({ userId: `friend-of-${userId}`, name: `Friend of ${userId}` })

/** A page that shows the friends, in front of a main process that says what the test says. */
async function openPage() {
  const draws = vi.fn()
  // Does nothing until the provider subscribes through `onStatus`, which puts its listener here.
  let tell: (status: GroveStatus) => void = () => {}
  const grove = vi.fn()
  const setEnabled = vi.fn(async (on: boolean) => ({ ...statusOf('ada', 10), state: on ? 'ready' : 'off' }))
  const answerFor = (userId: string) => ({
    ok: true,
    following: [friendOf(userId)],
    followers: [],
    requests: [],
    blocked: [],
    cachedAt: null,
  })
  // This answer stands for each call that has no answer of its own. A test queues a single
  // different one with `mockReturnValueOnce`, and later calls fall back to ada's friends.
  grove.mockResolvedValue(answerFor('ada'))
  const social = {
    status: async () => statusOf('ada', 10),
    setEnabled,
    inbox: async () => ({ ok: true, items: [{ id: 'accepted:bo' }, { id: 'joined:bo' }] }),
    grove,
    onStatus: (listener: typeof tell) => {
      tell = listener
      return () => {}
    },
  }
  vi.stubGlobal('AppBridge', { social } as unknown as AppBridge)
  // Counts its own renders through `draws`, so a test can tell whether a new status reached the
  // screen.
  function Friends() {
    draws()
    const { lists, inbox } = useGrove()
    return (
      <>
        {lists.following.map(({ userId, name }) => (
          <p key={userId}>{name}</p>
        ))}
        <output>{inbox.map(({ id }) => id).join(', ')}</output>
      </>
    )
  }
  // Made once, outside `Page`, so the element stays the same when the provider renders again.
  // React then skips it unless the context value it reads has changed, and that is what `draws`
  // measures.
  const friends = <Friends />
  const Page = () => (
    <AccountContext value={{ ...useAccount(), available: true }}>
      <GroveProvider>{friends}</GroveProvider>
    </AccountContext>
  )
  render(
    <SettingsProvider>
      <ProfileProvider>
        <ConfirmProvider>
          <Page />
        </ConfirmProvider>
      </ProfileProvider>
    </SettingsProvider>,
  )
  // Waits for the first lists, so that calls and renders from the start do not mix with what a
  // test counts.
  await screen.findByText('Friend of ada')
  return {
    bell: () => screen.getByRole('status').textContent,
    draws,
    grove,
    setEnabled,
    answerFor,
    // The async `act` lets promises and effects that the status sets off settle before the test
    // looks.
    tell: (status: GroveStatus) => act(async () => tell(status)),
  }
}

test('a look that found no news draws and asks nothing', async () => {
  const { draws, grove, tell } = await openPage()
  // Both counts are taken after loading; the status that follows differs in its minute alone and
  // must leave them as they are.
  const before = [draws.mock.calls.length, grove.mock.calls.length]
  await tell(statusOf('ada', 11))
  expect([draws.mock.calls.length, grove.mock.calls.length]).toEqual(before)
  await tell(statusOf('ada', 12, { requests: 1, invites: 0, leaves: 0 }))
  expect(draws.mock.calls.length).toBeGreaterThan(before[0]!)
})

test('news that was taken off the bell on another PC does not stand here', async () => {
  const { bell } = await openPage()
  expect(bell()).toBe('accepted:bo, joined:bo')
  act(() => void dismissedNews.set(['accepted:bo']))
  expect(bell()).toBe('joined:bo')
})

test("another account never sees the last one's friends, nor what was asked for them", async () => {
  const { grove, answerFor, tell } = await openPage()
  let answerLate: (answer: object) => void = () => {}
  // The next request for lists stays open until `answerLate` is called. The `pendingShared` change
  // below is there to set that request off while ada is still signed in.
  grove.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
  await tell({ ...statusOf('ada', 13), pendingShared: 1 })
  let answerBo: (answer: object) => void = () => {}
  grove.mockReturnValueOnce(new Promise((resolve) => (answerBo = resolve)))
  await tell(statusOf('bo', 14))
  expect(screen.queryByText('Friend of ada')).toBeNull()
  // Ada's answer arrives when bo is already the account, and before bo's own lists do. It has to
  // be dropped, not shown for want of anything newer.
  await act(async () => answerLate(answerFor('ada')))
  expect(screen.queryByText('Friend of ada')).toBeNull()
  await act(async () => answerBo(answerFor('bo')))
  expect(screen.getByText('Friend of bo')).toBeTruthy()
})

test('a pause on another PC switches Grove off here, and whoever switches it on again has it', async () => {
  const { setEnabled, tell } = await openPage()
  await tell({ ...statusOf('ada', 15), state: 'paused' })
  expect(setEnabled).toHaveBeenLastCalledWith(false)
  expect(screen.queryByText('Friend of ada')).toBeNull()
  // Putting the default settings back is the switching on; the friends then return from the
  // standing answer.
  act(() => void settingsValue.set(defaultSettings))
  expect(await screen.findByText('Friend of ada')).toBeTruthy()
})
