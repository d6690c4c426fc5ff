import type { SyncStatus } from '../../bridge/status.ts'
import { click, clickFirst, inOrder, invoke, press, seen, type, type Scene, type Step } from './scene.ts'

const account = { email: 'robin@example.com', password: 'marigold482' }
const route = 'settings?group=account'

const signIn = invoke('auth:signIn', account)
const synced = (status: Partial<SyncStatus> = {}): Step =>
  inOrder(signIn, invoke('test-fake-sync', { status: { email: account.email, ...status } }))

const sheet = seen('input[type=email]:focus')
const openSheet = inOrder(click('Sign in'), sheet)
const toCode = inOrder(
  openSheet,
  click('Forgot password?'),
  type(account.email),
  press('Enter'),
  seen('[aria-label="Digit 1 of 6"]:focus'),
)
const openPopover = clickFirst('[aria-label^="Cloud sync"]')

const steps: Readonly<Record<string, Step>> = {
  signin: openSheet,
  'signin-wrong': inOrder(
    openSheet,
    type('robin@example.com'),
    press('Tab'),
    type('marigold'),
    press('Enter'),
  ),
  signup: inOrder(click('Create account'), sheet, type(account.email), press('Tab'), type('marigolds482')),
  code: inOrder(toCode, type('904')),
  'code-wrong': inOrder(toCode, type('904818')),
  'new-password': inOrder(toCode, type('904817'), seen('[autocomplete=new-password]')),
  'signed-in': synced(),
  'diary-on': synced({ diary: 'on', vaultConflict: true }),
  'sign-out': inOrder(synced(), click('Sign out')),
  'sign-out-remove': inOrder(synced(), click('Sign out'), click('Remove from this PC')),
  'sign-out-diary': inOrder(
    synced(),
    invoke('test-fake-sync', { results: { signOut: [{ ok: false, error: { code: 'diaryNotSynced' } }] } }),
    click('Sign out'),
    click('Remove from this PC'),
    click('Remove and sign out'),
    seen('::-p-text(Set a passphrase first)'),
  ),
  'reset-diary': inOrder(synced(), click('Reset cloud diary')),
  'other-data': inOrder(signIn, invoke('test-fake-sync', { decision: true })),
  synced: inOrder(synced(), openPopover),
  'older-cloud': inOrder(synced({ pending: 2, missingMigrations: ['0010_reading_list.sql'] }), openPopover),
  syncing: inOrder(synced({ state: 'syncing', pending: 12 }), openPopover),
  offline: inOrder(synced({ state: 'offline', pending: 3 }), openPopover),
  failed: inOrder(synced({ state: 'error', error: { code: 'unreachable', message: '' } }), openPopover),
}

const backToNobody = inOrder(invoke('test-fake-sync', { off: true }), invoke('auth:signOut', {}))

export const accountScenes: readonly Scene[] = [
  ...Object.entries(steps).map(([name, scene]): Scene => ({
    name: `account-${name}`,
    data: 'week',
    route,
    steps: scene,
    after: backToNobody,
  })),
  {
    name: 'account-restore',
    data: 'week',
    route: 'settings?group=data',
    steps: inOrder(synced(), click('Restore from a file')),
    after: backToNobody,
  },
  {
    name: 'account-ended',
    data: 'week',
    route: 'tasks',
    storage: { 'account-signed-in-as': JSON.stringify(account.email) },
    steps: openPopover,
  },
]
