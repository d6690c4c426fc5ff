import { expect, test } from 'vitest'
import { formatCodeLive } from './groveCode.ts'
import { groveAvatarFor } from './groveAvatar.ts'
import { goalRoomLeft, inviteCandidates } from './rooms.ts'

test.each([
  ['', ''],
  ['pel', ''],
  ['pel 4hxr', 'PEL-4HXR'],
  ['7k3mqx9p', 'PEL-7K3M-QX9P'],
  ['u7ok3mqx9pzz', 'PEL-70K3-MQX9'],
])('%j typed into the code field reads %j', (typed, shown) => {
  expect(formatCodeLive(typed)).toBe(shown)
})

test('a code typed key by key, with its prefix, is that code', () => {
  const type = (shown: string, key: string) => formatCodeLive(shown + key)
  expect([...'pel-7k3m-qx9p'].reduce(type, '')).toBe('PEL-7K3M-QX9P')
})

test.each([
  [{ photo: 'data:image/png;base64,AA', name: 'river stone' }, 'initials:RS'],
  [{ photo: null, name: "o'neil" }, 'initials:ON'],
  [{ photo: null, name: 'sam' }, 'initials:SA'],
  [{ photo: 'mascot:owl', name: 'sam' }, 'mascot:owl'],
  [{ photo: 'data:image/png;base64,AA', name: '愛' }, null],
])('friends see %j as %j', (profile, avatar) => {
  expect(groveAvatarFor(profile)).toBe(avatar)
})

test('friends both ways can be invited, once, while there is room', () => {
  const person = (userId: string, status: 'accepted' | 'pending' = 'accepted') => ({
    userId,
    name: userId,
    about: null,
    status,
    snapshot: null,
    since: null,
  })
  const lists = {
    following: [person('a'), person('b', 'pending'), person('c'), person('d'), person('e')],
    followers: ['a', 'b', 'd', 'e'].map((id) => person(id)),
  }
  const members = [
    { userId: 'd', status: 'invited' },
    { userId: 'e', status: 'left' },
  ] as const
  expect(inviteCandidates(lists, members).map(({ userId }) => userId)).toEqual(['a', 'e'])
  expect([goalRoomLeft(members), goalRoomLeft()]).toEqual([7, 8])
})
