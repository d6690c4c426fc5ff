// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { syncOff, type GroveCard, type SyncStatus } from '@bridge/status.ts'
import { AccountContext, useAccount } from '@/account/accountStore.tsx'
import { GroveContext, noGrove } from '@/friends/groveStore.tsx'
import { defaultProfile, ProfileProvider, useProfile, type Profile } from '@/settings/profile.tsx'
import { useCardFollowsProfile } from './useCardFollowsProfile.ts'

afterEach(() => {
  cleanup()
  localStorage.clear()
  delete window.AppBridge
})

const me = { userId: 'ada', displayName: 'The Countess', createdAt: '2026-01-01' } as GroveCard
const synced: SyncStatus = { ...syncOff, state: 'synced' }

/** A PC that has known the profile "Ada Byron" and a card under another name, unless `first` says otherwise. */
async function openPc(first: Partial<SyncStatus> = {}, known: Partial<Profile> = { name: 'Ada Byron' }) {
  const saveMe = vi.fn(async (_change: Partial<GroveCard>) => ({ ok: true }))
  let update: (change: Partial<Profile>) => void = () => {}
  function Follower() {
    useCardFollowsProfile()
    update = useProfile().updateProfile
    return null
  }
  const Pc = ({ sync, card }: { readonly sync: SyncStatus; readonly card: GroveCard | null }) => (
    <AccountContext value={{ ...useAccount(), syncStatus: sync }}>
      <GroveContext value={{ ...noGrove, me: card, saveMe }}>
        <Follower />
      </GroveContext>
    </AccountContext>
  )
  const { rerender } = render(<Pc sync={syncOff} card={null} />, { wrapper: ProfileProvider })
  const edit = (change: Partial<Profile>) => act(async () => update(change))
  const hears = (sync: Partial<SyncStatus> = {}, card = me) =>
    act(async () => rerender(<Pc sync={{ ...synced, ...sync }} card={card} />))
  await edit({ ...defaultProfile, ...known })
  await hears(first)
  return { edit, hears, saveMe, sent: () => saveMe.mock.calls.flat() }
}

test.each<[string, Partial<Profile>, Partial<GroveCard>[]]>([
  ['a name', { name: ' Ada Lovelace ' }, [{ displayName: 'Ada Lovelace', avatar: 'initials:AL' }]],
  ['a mascot', { photo: 'mascot:owl' }, [{ avatar: 'mascot:owl' }]],
  ['no name', { name: '' }, [{ avatar: 'initials:TC' }]],
  ['an uploaded photo', { photo: 'data:image/webp;base64,AAAA' }, []],
  ['anything else', { bio: 'Counts things' }, []],
])('what the card takes of %s', async (_what, change, sent) => {
  const pc = await openPc()
  await pc.edit(change)
  await pc.hears()
  expect(pc.sent()).toEqual(sent)
})

test.each<[string, Partial<SyncStatus>]>([
  ['is in its first download', { copy: 'downloading' }],
  ['is behind', { copy: 'behind' }],
  ['is offline', { state: 'offline' }],
  ["holds another account's data", { needsDecision: true }],
])('a PC that %s sends only the name that holds once it has heard the account', async (_how, sync) => {
  const pc = await openPc()
  await pc.hears(sync)
  await pc.edit({ name: 'Older' })
  await pc.edit({ name: 'Newer' })
  await pc.hears()
  expect(pc.sent()).toEqual([{ displayName: 'Newer', avatar: 'initials:NE' }])
})

test('a profile that arrives on a new PC is no change, nor is that of the next account', async () => {
  const pc = await openPc({ copy: 'downloading' }, {})
  await pc.edit({ name: 'Ada Byron', photo: 'mascot:owl' })
  await pc.hears()
  await pc.hears({ state: 'off' })
  await pc.edit({ name: 'Bo' })
  await pc.hears({}, { ...me, userId: 'bo' })
  expect(pc.sent()).toEqual([])
})

test('a profile that is removed from this PC, and comes back with the next sign-in, is no change', async () => {
  let tell: (tables: readonly string[]) => void = () => {}
  const onApplied = (listener: typeof tell) => ((tell = listener), () => {})
  Object.assign(window, { AppBridge: { sync: { onApplied } } })
  const pc = await openPc()
  tell(['*'])
  await pc.edit({ name: '' })
  await pc.hears({ state: 'off' })
  await pc.edit({ name: 'Ada Byron' })
  await pc.hears()
  expect(pc.sent()).toEqual([])
  await pc.edit({ photo: 'mascot:owl' })
  expect(pc.sent()).toHaveLength(1)
})

test('a change that could not be sent is sent later, once', async () => {
  const pc = await openPc()
  pc.saveMe.mockResolvedValueOnce({ ok: false })
  await pc.edit({ photo: 'mascot:owl' })
  expect(pc.sent()).toHaveLength(1)
  await pc.hears()
  await pc.hears()
  expect(pc.sent()).toHaveLength(2)
})
