// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import type { ServiceFailure } from '@bridge/status.ts'
import type { ConfirmOptions } from '@/ui/dialogs/confirm.tsx'
import { signOutWithQuestions } from './signOut.ts'

const refusal = (code: string): ServiceFailure => ({ ok: false, error: { code, message: `No: ${code}` } })

afterEach(() => {
  delete window.AppBridge
})

type Way = {
  readonly syncIsOn?: boolean
  readonly unsent?: number
  /** What sync answers before it agrees. */
  readonly refusals?: readonly ServiceFailure[]
  /** The button pressed in each question. */
  readonly presses: readonly string[]
}

async function leave({ syncIsOn = true, unsent = 0, refusals = [], presses }: Way) {
  const signOut = vi.fn(async () => ({ ok: true }))
  for (const answer of refusals) signOut.mockResolvedValueOnce(answer as never)
  const auth = vi.fn(async () => ({ ok: true, status: {} }))
  window.AppBridge = {
    social: { status: async () => ({ pendingShared: unsent }) },
    sync: { signOut },
    auth: { signOut: auth },
  } as unknown as AppBridge
  const left = [...presses]
  const confirm = async ({ confirmLabel, cancelLabel = 'Cancel', alternative }: ConfirmOptions) => {
    const press = left.shift()
    expect([confirmLabel, cancelLabel, alternative?.label]).toContain(press)
    if (press === alternative?.label) alternative?.onSelect()
    return press === confirmLabel
  }
  const toasts: unknown[] = []
  const openPassphrase = vi.fn()
  await signOutWithQuestions({
    syncIsOn,
    confirm,
    showToast: (message) => String(toasts.push(message)),
    openPassphrase,
    take: () => {},
  })
  expect(left).toEqual([])
  return { sync: signOut.mock.calls.map(([options]: unknown[]) => options), auth, toasts, openPassphrase }
}

const kept = 'Signed out. Your data is still on this PC.'
const removed = "Signed out. This PC's copy was removed; your cloud copy is safe."
const forced = "Signed out. This PC's copy was removed."
const [remove, sure] = ['Remove from this PC', 'Remove and sign out']

it.each<readonly [string, Way, readonly object[], readonly string[]]>([
  ['keeps the data', { presses: ['Keep data on this PC'] }, [{ wipe: false }], [kept]],
  ['changes their mind', { presses: ['Cancel'] }, [], []],
  ['removes the data', { presses: [remove, sure] }, [{ wipe: true }], [removed]],
  ['shrinks back from removing it', { presses: [remove, 'Cancel'] }, [], []],
  [
    'keeps unsent shared changes',
    { unsent: 1, presses: ['Keep data on this PC'] },
    [{ wipe: false }],
    [kept],
  ],
  ['would lose shared changes', { unsent: 1, presses: [remove, sure, 'Stay signed in'] }, [], []],
  [
    'stays for changes that wait',
    { refusals: [refusal('unsynced')], presses: [remove, sure, 'Stay signed in'] },
    [{ wipe: true }],
    [],
  ],
  [
    'loses changes that wait',
    { refusals: [refusal('unsynced')], presses: [remove, sure, 'Sign out anyway'] },
    [{ wipe: true }, { wipe: true, force: ['unsynced'] }],
    [forced],
  ],
  [
    'loses the diary',
    { refusals: [refusal('diaryNotSynced')], presses: [remove, sure, 'Remove anyway'] },
    [{ wipe: true }, { wipe: true, force: ['diaryNotSynced'] }],
    [forced],
  ],
  [
    'gives up the diary, but not the other changes',
    {
      refusals: [refusal('diaryUnchecked'), refusal('unsynced')],
      presses: [remove, sure, 'Remove anyway', 'Stay signed in'],
    },
    [{ wipe: true }, { wipe: true, force: ['diaryUnchecked'] }],
    [],
  ],
  [
    'cannot leave',
    { refusals: [refusal('other')], presses: ['Keep data on this PC'] },
    [{ wipe: false }],
    ['No: other'],
  ],
])('a person who %s', async (_case, way, calls, toasts) => {
  const seen = await leave(way)
  expect([seen.sync, seen.toasts]).toEqual([calls, toasts])
})

it('leads to the passphrase when the diary is nowhere else', async () => {
  const presses = [remove, sure, 'Set a passphrase first']
  const { openPassphrase, sync } = await leave({ refusals: [refusal('diaryNotSynced')], presses })
  expect(openPassphrase).toHaveBeenCalledOnce()
  expect(sync).toEqual([{ wipe: true }])
})

it('asks nothing while nothing syncs', async () => {
  const { auth, sync, toasts } = await leave({ syncIsOn: false, presses: [] })
  expect([auth.mock.calls.length, sync, toasts]).toEqual([1, [], [kept]])
})
