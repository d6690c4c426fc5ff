import { expect, test } from 'vitest'
import { cleanName, formatCode, isValidCode, normalizeCode, validAvatar } from '@bridge/groveRules.ts'
import { profilePatch, toMe } from './card.ts'
import { smallPicture } from '../../../tests/pictures.ts'
import { dayMinus, diffCheckins, togetherDays } from './checkins.ts'
import { sanitizeSnapshot } from './snapshot.ts'
import { mapSocialError, SocialError } from './socialError.ts'

test.each([
  ['pel-7k3m-qx9p', '7K3MQX9P'],
  ['PEL7K3MQX9P', '7K3MQX9P'],
  ['7k3mqx9p', '7K3MQX9P'],
  ['oOiL 2345', '00112345'],
  ['7K3MQX9U', null],
  ['ABC7K3MQX9P', null],
  ['7K3MQX9', null],
  [null, null],
])('the code %j reads as %j', (typed, code) => {
  expect(normalizeCode(typed)).toBe(code)
  expect(formatCode(typed)).toBe(code === null ? '' : `PEL-${code.slice(0, 4)}-${code.slice(4)}`)
})

test('only the bare code is one', () => {
  expect(['7K3MQX9P', '7k3mqx9p', 'PEL-7K3M-QX9P', null].map(isValidCode)).toEqual([
    true,
    false,
    false,
    false,
  ])
})

test.each([
  [null, true],
  ['mascot:fox-2', true],
  ['initials:Ab', true],
  [`${smallPicture}${'A'.repeat(60_000 - smallPicture.length)}`, true],
  [`${smallPicture}${'A'.repeat(60_001 - smallPicture.length)}`, false],
  [`${smallPicture}" onerror="`, false],
  [`mascot:${'a'.repeat(25)}`, false],
  ['initials:A1', false],
  ['data:image/png;base64,AAAA', false],
  ['https://elsewhere.example/seen.webp', false],
  ['', false],
])('the avatar %.40j is allowed: %s', (avatar, allowed) => {
  expect(validAvatar(avatar)).toBe(allowed)
})

test.each([
  [Object.assign(new Error('x'), { name: 'SyncError', code: 'auth', raw: 'rate_limited' }), 'rate_limited'],
  [new Error('over the limit of the group'), 'limit'],
  [Object.assign(new Error(''), { name: 'SyncError', code: 'unreachable' }), 'unavailable'],
  [new Error('TypeError: Failed to fetch'), 'offline'],
  ['JWT expired', 'auth'],
  [undefined, 'unknown'],
])('%s is told as %s', (thrown, code) => {
  expect(mapSocialError(thrown).code).toBe(code)
})

test('an error of our own keeps its sentence', () => {
  expect(mapSocialError(new SocialError('unavailable', 'Not connected.')).message).toBe('Not connected.')
})

test('a snapshot holds what friends may see, and nothing else', () => {
  expect(
    sanitizeSnapshot({
      diary: 'Dear diary',
      since: '2026-3',
      level: 1000.4,
      shelf: ['a', 7, '', 'b', 'c', 'd', 'e', 'f'],
      showUpWeek: [1, 0, '', 'x', null, true],
      focusWeekMinutes: null,
      habitsWeek: '45',
      identity: `${'x'.repeat(39)}🌱`,
    }),
  ).toEqual({ shelf: ['a', 'b', 'c', 'd', 'e'], focusWeekMinutes: 0, level: 999, habitsWeek: 45 })
  // Half an emoji is no text that a database takes.
  expect(sanitizeSnapshot({ identity: [`${'x'.repeat(39)}🌱`] })).toEqual({ identity: ['x'.repeat(39)] })
  expect([sanitizeSnapshot('x'), sanitizeSnapshot([1])]).toEqual([{}, {}])
})

test('a name holds no sign that turns round the words beside it', () => {
  expect(cleanName(' Mia \u202E')).toBe('Mia')
  expect(cleanName('\u2067מאיה\u2069')).toBe('מאיה')
})

test('of a changed card only sound values are sent', () => {
  const wrong = {
    displayName: '  ',
    avatar: 'http://x',
    approveFollowers: 'yes',
    leavesFrom: 'on',
    role: 'admin',
  }
  expect([profilePatch(wrong), profilePatch(null)]).toEqual([{}, {}])
  const card = { leavesFrom: 'off', about: '', avatar: null, displayName: ' Ada ', findable: false }
  expect(profilePatch(card)).toEqual({
    display_name: 'Ada',
    avatar: null,
    about: null,
    findable: false,
    leaves_from: 'off',
  })
})

test('a card without a code, from a row with empty columns', () => {
  const row = {
    user_id: 'me',
    display_name: 'Ada',
    avatar: null,
    about: null,
    approve_followers: null,
    findable: false,
    leaves_from: null,
    created_at: null,
  }
  expect(toMe('me', row, null)).toMatchObject({ approveFollowers: true, findable: false, codeText: '' })
  expect(toMe('me', null, '7K3MQX9P')).toBeNull()
})

test('partners hear what has changed within the window', () => {
  const log = (day: string, kind: string | null) => ({ day, kind })
  const logs = [
    log('2026-03-20', 'skip'),
    log('2026-03-20', 'done'),
    log('2026-03-21', 'more'),
    log('2026-03-21', 'done'),
    log('2026-03-19', 'skip'),
    log('2026-02-28', 'done'),
    log('2026-03-22', 'done'),
  ]
  const pushed = { '2026-03-01': 'done', '2026-03-02': 'done', '2026-02-28': 'done', '2026-03-19': 'rest' }
  expect(diffCheckins(logs, pushed, '2026-03-21')).toEqual({
    rows: [
      { day: '2026-03-20', kind: 'done', deleted: false },
      { day: '2026-03-21', kind: 'more', deleted: false },
      { day: '2026-03-01', kind: 'done', deleted: true },
      { day: '2026-03-02', kind: 'done', deleted: true },
    ],
    next: { '2026-03-19': 'rest', '2026-03-20': 'done', '2026-03-21': 'more' },
  })
})

test('days together never become fewer', () => {
  const mine = { a: 'done', b: 'more', c: 'rest', d: 'done' } as const
  const partners = [{ a: 'rest', b: 'done' }, { c: 'done' }, { a: 'more', d: 'rest' }] as const
  expect([togetherDays(mine, partners), togetherDays(mine, partners, 5)]).toEqual([2, 5])
})

test('days are counted on the calendar', () => {
  expect([dayMinus('2028-03-01', 1), dayMinus('2026-03-30', 2), dayMinus('2026-12-31', -1)]).toEqual([
    '2028-02-29',
    '2026-03-28',
    '2027-01-01',
  ])
})
