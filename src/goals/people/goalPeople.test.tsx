// @vitest-environment happy-dom
import { act, cleanup, render, renderHook, screen } from '@testing-library/react'
import type { ReactNode } from 'react'
import { afterEach, describe, expect, it, test, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import type { MembersAnswer, SharedMember, SocialChange } from '@bridge/grove.ts'
import { GroveContext, type GroveValue } from '@/friends/groveStore.tsx'
import { Logbook } from '../side/Logbook.tsx'
import {
  avatarPhoto,
  findGoalPerson,
  goalPeopleOf,
  goalSharingState,
  personInitials,
  personOfProfile,
  type GoalPerson,
} from './goalPeople.ts'
import { AvatarStack, PersonAvatar } from './PersonAvatar.tsx'
import { useGoalSharing } from './useGoalPeople.ts'

afterEach(() => {
  cleanup()
  vi.unstubAllGlobals()
})

const member = (userId: string, more: Partial<SharedMember> = {}): SharedMember => ({
  userId,
  name: userId,
  avatar: null,
  role: 'member',
  status: 'active',
  joinedAt: null,
  isMe: false,
  ...more,
})
const answer = (
  members: readonly SharedMember[],
  ended: MembersAnswer['item']['ended'] = null,
): MembersAnswer => ({
  item: { id: 's1', kind: 'goal', title: 'Run', data: {}, ownerId: 'ada', amOwner: false, ended },
  members,
  room: 5,
  cap: 8,
  cachedAt: null,
  stale: false,
})
const me = personOfProfile({ name: '  ', photo: null, color: 'rose' })

test('the people of a shared goal: me, then who takes part now', () => {
  const members = [
    member('me', { isMe: true, name: 'My card' }),
    member('ada', { role: 'owner', avatar: 'initials:AL' }),
    member('bo', { status: 'invited' }),
    member('cy', { name: '', avatar: 'mascot:fox' }),
  ]
  const people = goalPeopleOf({ shared: true, members }, me)
  expect(people.map(({ id, name, photo, role }) => [id, name, photo, role])).toEqual([
    [null, 'You', null, 'member'],
    ['ada', 'ada', null, 'owner'],
    ['cy', 'Someone', 'mascot:fox', 'member'],
  ])
  expect(goalPeopleOf({ shared: false, members }, me)).toEqual([me])
  expect(goalPeopleOf({ shared: true, members: [] }, me)).toEqual([me])
})

test.each([
  [null, 'You'],
  [undefined, 'You'],
  ['', undefined],
  ['ada', 'Ada'],
  ['gone', 'Someone who left'],
])('the id %o is "%s"', (id, name) => {
  const ada: GoalPerson = { id: 'ada', name: 'Ada', photo: null, isMe: false }
  expect(findGoalPerson([me, ada], id)?.name).toBe(name)
})

test('only where the members are known can somebody have left', () => {
  const alone = goalPeopleOf({ shared: true, members: [member('me', { isMe: true })] }, me)
  expect([[me], alone].map((people) => findGoalPerson(people, 'ada')?.name)).toEqual([
    'Someone',
    'Someone who left',
  ])
})

test.each([
  ['Ada Lovelace King', 'AL'],
  [' bo ', 'B'],
  ['🦊 fox', '🦊F'],
  ['', '?'],
  [null, '?'],
])('the initials of %o', (name, initials) => {
  expect(personInitials(name)).toBe(initials)
})

test('a partner shows only the faces that Grove allows', () => {
  expect(['mascot:fox', 'data:image/png;base64,AA', 'https://x.example/a.png', 7].map(avatarPhoto)).toEqual([
    'mascot:fox',
    null,
    null,
    null,
  ])
})

test('a share that ended names who ended it, as far as that is known', () => {
  const ended = { at: '2026-03-01T10:00:00.000Z', by: 'ada' }
  const byName = (info: MembersAnswer) => goalSharingState('s1', true, info).ended?.byName
  expect(byName(answer([member('ada', { name: 'Ada' })], ended))).toBe('Ada')
  expect(byName(answer([], { ...ended, byName: 'Ada L.' }))).toBe('Ada L.')
  expect(byName(answer([], ended))).toBe('Someone')
  expect(goalSharingState('s1', true, null)).toMatchObject({
    shared: true,
    members: [],
    room: 0,
    cap: 8,
    ended: null,
  })
})

test('a row of avatars shows four and counts the rest', () => {
  const people = Array.from({ length: 6 }, (_, index): GoalPerson => ({
    ...me,
    id: `${index}`,
    name: `P${index}`,
  }))
  render(<AvatarStack people={people} />)
  expect(screen.getByRole('img', { name: '6 people' }).textContent).toBe('PPPP+2')
  cleanup()
  render(<PersonAvatar person={null} />)
  expect(screen.getByTitle('Unassigned').textContent).toBe('–')
})

test('a line of the logbook shows my face in my own colour, also where I am alone', () => {
  const line = { id: 'l', goal_id: 'g', actor_id: null, shared_id: null, created_at: '', payload: {} }
  render(<Logbook people={[me]} activity={[{ ...line, type: 'goal_created' }]} />)
  expect(screen.getByText('Y').dataset.hue).toBe('rose')
})

describe('the sharing state of a page', () => {
  const grove = { available: true, signedIn: true, enabled: true, me: {}, status: { lastRefreshedAt: null } }
  const wrapper = ({ children }: { readonly children: ReactNode }) => (
    <GroveContext value={grove as unknown as GroveValue}>{children}</GroveContext>
  )

  it('follows Grove, and forgets an answer that comes for the goal before', async () => {
    const asked: { itemId: string; reply: (answer: object) => void }[] = []
    let changed = (_change: SocialChange) => {}
    vi.stubGlobal('AppBridge', {
      social: {
        members: ({ itemId }: { itemId: string }) => new Promise((reply) => asked.push({ itemId, reply })),
        onChanged: (listener: typeof changed) => ((changed = listener), () => {}),
      },
    } as unknown as AppBridge)
    const reply = (index: number, ...names: string[]) =>
      act(async () => asked[index]!.reply({ ok: true, ...answer(names.map((name) => member(name))) }))

    const hook = renderHook(({ shared_id }) => useGoalSharing({ shared_id }), {
      wrapper,
      initialProps: { shared_id: 's1' },
    })
    const names = () => hook.result.current.members.map(({ name }) => name)
    await reply(0, 'ada')
    expect(names()).toEqual(['ada'])

    act(() => changed({ parts: ['inbox'] }))
    act(() => changed({ parts: ['members'] }))
    hook.rerender({ shared_id: 's2' })
    expect(names()).toEqual([])
    await reply(2, 'bo')
    await reply(1, 'ada', 'cy')
    expect(names()).toEqual(['bo'])
    expect(asked.map(({ itemId }) => itemId)).toEqual(['s1', 's1', 's2'])
  })
})
