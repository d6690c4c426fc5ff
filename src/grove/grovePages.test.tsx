// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useEffect, useState, type ReactNode } from 'react'
import { MemoryRouter, Route, Routes, useLocation } from 'react-router-dom'
import { afterEach, expect, test, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import type { GroveCard } from '@bridge/status.ts'
import { emptyGroveLists, GroveContext, noGrove, type GroveValue } from '@/friends/groveStore.tsx'
import { groveStatusDefault } from '@/platform/index.ts'
import { ProfileProvider } from '@/settings/profile.tsx'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { claimedPicture, smallPicture } from '../../tests/pictures.ts'
import { BlockedList } from './BlockedList.tsx'
import { GrovePage } from './page/GrovePage.tsx'
import { snapshotFacts } from './people/SnapshotFacts.tsx'
import { whatFriendsSee } from './snapshotFields.ts'

afterEach(() => {
  cleanup()
  vi.unstubAllGlobals()
})

const me = {
  userId: 'me',
  displayName: 'Robin',
  avatar: null,
  about: null,
  findable: true,
  codeText: 'PEL-7K3M-QX9P',
} as GroveCard
const ready: GroveValue = {
  ...noGrove,
  available: true,
  enabled: true,
  signedIn: true,
  loaded: true,
  me,
  status: { ...groveStatusDefault, state: 'ready', me },
  lists: { ...emptyGroveLists, loaded: true },
}

function openPage(page: ReactNode, address = '/grove') {
  render(
    <SettingsProvider>
      <ProfileProvider>
        <MemoryRouter initialEntries={[address]}>
          <Routes>
            <Route path="/grove/:userId?" element={page} />
            <Route path="/settings" Component={() => useLocation().search} />
          </Routes>
        </MemoryRouter>
      </ProfileProvider>
    </SettingsProvider>,
  )
  return userEvent.setup()
}
const open = (grove: GroveValue, address?: string) =>
  openPage(
    <GroveContext value={grove}>
      <GrovePage />
    </GroveContext>,
    address,
  )

const noCard = { ...ready, me: null }
const stateOf = (state: GroveValue['status']['state']) => ({ ...groveStatusDefault, state })
test.each<[string, GroveValue]>([
  ['Grove is part of the desktop app.', noGrove],
  ['Grove is off.', { ...ready, enabled: false }],
  ['Grove is for growing alongside a few friends.', { ...ready, signedIn: false }],
  ['Choose how friends see you.', { ...noCard, status: stateOf('needsProfile') }],
  ["You're offline. Your grove will refresh", { ...noCard, status: stateOf('offline') }],
  ['Your grove is quiet.', ready],
])('the page says "%s"', (words, grove) => {
  open(grove)
  expect(screen.getByText(words, { exact: false })).toBeTruthy()
})

test('a code that finds nobody says so, and leads to its switch', async () => {
  const user = open({ ...ready, me: { ...me, findable: false } })
  expect(screen.getByRole('status', { name: '' }).textContent).toContain("Your card can't be found")
  expect(screen.queryByText(/^Share it so a friend/)).toBeNull()
  await user.click(screen.getByRole('button', { name: 'Change in Settings' }))
  expect(screen.getByText('?row=grove-findable')).toBeTruthy()
})

const person = (userId: string, more = {}) => ({
  userId,
  name: userId,
  about: null,
  status: 'accepted' as const,
  snapshot: null,
  since: null,
  at: null,
  ...more,
})
const optionsOf = async (user: ReturnType<typeof open>, name: string) => {
  await user.click(screen.getByRole('button', { name: `More for ${name}` }))
  const options = screen.getAllByRole('menuitem').map(({ textContent }) => textContent)
  await user.keyboard('{Escape}')
  return options
}

/** Ada and Bo wait for an answer, which the cloud takes once it is told to. */
function openAnswering(list: 'requests' | 'blocked') {
  const answered: string[] = []
  const arrivals: (() => void)[] = []
  let ask = (_name: string) => {}
  function Grove() {
    const [people, setPeople] = useState([person('Ada'), person('Bo')])
    useEffect(() => void (ask = (name) => setPeople((held) => [...held, person(name)])), [])
    const [blocked, setBlocked] = useState<GroveValue['lists']['blocked']>([])
    const [busy, setBusy] = useState(false)
    const take = async ({ userId }: { readonly userId: string }) => {
      answered.push(userId)
      setBusy(true)
      await new Promise<void>((resolve) => arrivals.push(resolve))
      setBusy(false)
      setPeople((held) => held.filter((one) => one.userId !== userId))
      return { ok: true }
    }
    const block = async ({ userId }: { readonly userId: string }) => {
      setPeople((held) => held.filter((one) => one.userId !== userId))
      setBlocked((known) => [...known, person(userId)])
      return { ok: true }
    }
    const lists = { ...ready.lists, blocked, [list]: people }
    return (
      <GroveContext
        value={{ ...ready, busy, lists, respondTo: take, unblockPerson: take, blockPerson: block }}
      >
        <h1>Elsewhere</h1>
        {list === 'blocked' ? <BlockedList /> : <GrovePage />}
      </GroveContext>
    )
  }
  return {
    user: openPage(<Grove />),
    answered,
    arrive: () => act(async () => arrivals.shift()!()),
    asks: (name: string) => act(() => ask(name)),
  }
}
const listedNames = () =>
  screen.queryAllByRole('listitem').map(({ textContent }) => /Ada|Bo/.exec(textContent)?.[0])

test.each([
  ['requests', 'Let them'],
  ['blocked', 'Unblock Ada'],
] as const)('whoever is answered in %s keeps their place until the list is left', async (list, choice) => {
  const { user, answered, arrive } = openAnswering(list)
  if (list === 'requests') await user.click(screen.getByText('Requests (2)'))
  const button = screen.getAllByRole('button', { name: choice })[0]!
  await user.click(button)
  expect(button.getAttribute('aria-busy')).toBe('true')
  await arrive()
  await user.hover(screen.getByText('Elsewhere'))
  expect(listedNames()).toEqual(['Ada', 'Bo'])
  fireEvent.click(button)
  expect(answered).toEqual(['Ada'])
  if (list === 'blocked') return
  await user.click(screen.getByText('You grow with (0)'))
  await user.click(screen.getByText('Requests (1)'))
  expect(listedNames()).toEqual(['Bo'])
})

test('a request is answered while the cloud still takes the answer to another one', async () => {
  const { user, answered, arrive } = openAnswering('requests')
  await user.click(screen.getByText('Requests (2)'))
  for (const button of screen.getAllByRole('button', { name: 'Let them' })) await user.click(button)
  expect(answered).toEqual(['Ada', 'Bo'])
  await arrive()
  await arrive()
  expect(listedNames()).toEqual(['Ada', 'Bo'])
})

test('who is blocked leaves the requests at once, and who was answered stays', async () => {
  const { user, arrive } = openAnswering('requests')
  await user.click(screen.getByText('Requests (2)'))
  await user.click(screen.getAllByRole('button', { name: 'Let them' })[0]!)
  await arrive()
  await user.click(screen.getByRole('button', { name: 'More for Bo' }))
  await user.click(screen.getByRole('menuitem', { name: 'Block' }))
  expect(listedNames()).toEqual(['Ada'])
})

test('a request that comes leads nobody back to the list that the last one has left', async () => {
  const { user, asks } = openAnswering('requests')
  await user.click(screen.getByText('Requests (2)'))
  for (const name of ['Ada', 'Bo']) {
    await user.click(screen.getByRole('button', { name: `More for ${name}` }))
    await user.click(screen.getByRole('menuitem', { name: 'Block' }))
  }
  asks('Cy')
  expect(screen.getByText('Requests (1)').getAttribute('aria-selected')).toBe('false')
})

test('a friend who was not seen this week shows no week, whatever they published last', () => {
  const snapshot = { showUpWeek: Array<boolean>(7).fill(true), level: 3 }
  const weeks = [
    { snapshot, snapshotAt: new Date().toISOString() },
    { snapshot, snapshotAt: new Date(Date.now() - 7 * 86_400_000).toISOString() },
    // A cloud that doesn't tell.
    { snapshot },
  ]
  const following = weeks.map((week, place) => person(`Friend ${place}`, week))
  open({ ...ready, lists: { ...ready.lists, following } })
  const rows = screen.getAllByRole('listitem')
  expect(rows.map((row) => row.querySelector('[role=img]') !== null)).toEqual([true, false, true])
})

test('a stored picture that claims a huge size is not drawn', () => {
  const following = [smallPicture, claimedPicture('VP8L', 16_383, 16_383)].map((avatar, place) =>
    person(`Friend ${place}`, { avatar }),
  )
  open({ ...ready, lists: { ...ready.lists, following } })
  const rows = screen.getAllByRole('listitem')
  expect(rows.map((row) => row.querySelector('img') !== null)).toEqual([true, false])
})

test('whom I stop growing with stays on their open page', async () => {
  const card = {
    ...person('Ada'),
    about: 'Grows tomatoes',
    iFollow: 'accepted',
    followsMe: false,
    shared: [],
  }
  const visit = vi.fn().mockResolvedValueOnce({ ok: true, person: card, cachedAt: null, stale: false })
  visit.mockResolvedValue({ ok: false, error: { code: 'not_found', message: 'Not available to you.' } })
  vi.stubGlobal('AppBridge', { social: { person: visit } } as unknown as AppBridge)
  const user = open({ ...ready, stopGrowingWith: async () => ({ ok: true }) }, '/grove/Ada')
  await user.click(await screen.findByRole('button', { name: 'Growing with' }))
  expect(await screen.findByRole('button', { name: 'Grow with' })).toBeTruthy()
  expect(screen.getByText('Grows tomatoes')).toBeTruthy()
  expect(screen.queryByText('Not available to you.')).toBeNull()
})

test('each list offers what can be done with its people', async () => {
  const lists = {
    ...ready.lists,
    following: [person('Ada'), person('Bo', { status: 'pending' })],
    followers: [person('Bo'), person('Cy', { about: 'Grows tomatoes' })],
    requests: [person('Di')],
  }
  const user = open({ ...ready, lists })
  expect(await optionsOf(user, 'Ada')).toEqual(['View', 'Send a leaf', 'Stop growing with', 'Block'])
  expect(await optionsOf(user, 'Bo')).toEqual(['View', 'Cancel request', 'Block'])
  await user.click(screen.getByRole('tab', { name: 'Growing with you (2)' }))
  // Bo has been asked already.
  expect(screen.getAllByRole('button', { name: 'Grow with' })).toHaveLength(1)
  await user.type(screen.getByRole('searchbox'), ' TOMATO ')
  expect(screen.getAllByRole('button', { name: /^Open / }).map(({ textContent }) => textContent)).toEqual([
    'Open Cy',
  ])
  await user.type(screen.getByRole('searchbox'), 'es?')
  expect(screen.getByText('No one in this list matches "TOMATO es?".')).toBeTruthy()
  await user.clear(screen.getByRole('searchbox'))
  await user.click(screen.getByRole('tab', { name: 'Requests (1)' }))
  expect(await optionsOf(user, 'Di')).toEqual(['View', 'Block'])
})

test('the address opens the search for a friend, who is followed once', async () => {
  const findByCode = vi.fn(async () => ({ ok: true, person: { userId: 'a', name: 'Ada', relation: 'none' } }))
  vi.stubGlobal('AppBridge', { social: { findByCode } } as unknown as AppBridge)
  const growWith = vi.fn(async () => ({ ok: true, status: 'pending' as const }))
  const user = open({ ...ready, growWith }, '/grove?add=1')
  const find = screen.getByRole<HTMLButtonElement>('button', { name: 'Find' })
  await user.type(screen.getByLabelText('Their grove code'), 'pel-7k3m-qx9')
  expect(find.disabled).toBe(true)
  await user.keyboard('p{Enter}')
  expect(findByCode).toHaveBeenCalledWith({ code: 'PEL-7K3M-QX9P' })
  await user.dblClick(await screen.findByRole('button', { name: 'Grow with' }))
  expect(await screen.findByText('Requested. Ada chooses whether to say yes.')).toBeTruthy()
  expect(growWith).toHaveBeenCalledTimes(1)
  await user.click(screen.getByRole('button', { name: 'Done' }))
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('before there is a card it is said what friends will see', () => {
  open({ ...noCard, status: stateOf('needsProfile') })
  expect(screen.getByText(/^Friends see/).textContent).toBe(
    'Friends see your name and face, and the days you showed up this week, your badge shelf and the month you started. You choose in Settings.',
  )
  expect(whatFriendsSee({ level: false })).toBe(
    'Friends see your name and face only. You choose in Settings.',
  )
})

test('a snapshot tells only what is in it', () => {
  const labels = (snapshot: object) => snapshotFacts(snapshot).map(([label]) => label)
  expect(labels({ since: '2026-03', identity: [], shelf: ['no such badge'], level: null })).toEqual([])
  expect(labels({ level: 0, focusWeekMinutes: 0, shelf: ['first-focus'] })).toEqual([
    'Focus this week',
    'Level',
    'Badge shelf',
  ])
  expect(snapshotFacts({ focusWeekMinutes: 90 })[0]?.[1]).toBe('1.5 h')
})
