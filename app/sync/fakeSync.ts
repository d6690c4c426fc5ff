import type { SyncStatus } from '@bridge/status.ts'
import type { Accounts } from '../accounts/accounts.ts'

type Answer = { readonly ok: boolean; readonly [field: string]: unknown }
type Queue = 'setDiaryPassphrase' | 'signOut' | 'resetDiaryCloud'
type FakeStatus = Partial<SyncStatus>

export type FakeCommand = {
  readonly off?: boolean
  readonly clearCalls?: boolean
  readonly results?: Partial<Record<Queue, readonly Answer[]>>
  readonly onNow?: FakeStatus
  readonly status?: FakeStatus
  readonly decision?: boolean
}

export type FakeSync = ReturnType<typeof createFakeSync>

/** Plays sync towards the pages, so that every one of its screens can be shown without a cloud. */
export function createFakeSync(tell: (event: string, payload: unknown) => void, accounts: Accounts) {
  let status: FakeStatus = {
    state: 'synced',
    pending: 0,
    lastSyncedAt: new Date().toISOString(),
    error: null,
    diary: 'needsPassphrase',
    email: 'ada@example.test',
    needsDecision: false,
    copy: 'current',
    missingMigrations: [],
  }
  let calls: readonly { readonly name: string; readonly arg: unknown }[] = []
  let results: Partial<Record<Queue, readonly Answer[]>> = {}
  let onNow: FakeStatus | null = null

  function merge(change: FakeStatus = {}): FakeStatus {
    status = { ...status, ...change }
    tell('sync:status', status)
    return status
  }
  function scripted(queue: Queue): Answer {
    const [next = { ok: true }, ...rest] = results[queue] ?? []
    results = { ...results, [queue]: rest }
    return next
  }
  const answered = (queue: Queue, change: FakeStatus): Answer => {
    const answer = scripted(queue)
    if (answer.ok) merge(change)
    return { ...answer, status }
  }
  async function signOut(): Promise<Answer> {
    const answer = scripted('signOut')
    if (!answer.ok) return { ...answer, status }
    const auth = await accounts.signOut().then(
      (signedOut) => (signedOut.ok ? signedOut.status : null),
      () => null,
    )
    merge({ state: 'off', pending: 0, error: null, diary: 'off', email: null, needsDecision: false })
    return { ...answer, status, auth }
  }

  const answers: Readonly<Record<string, () => unknown>> = {
    now: () => {
      if (onNow) merge(onNow)
      onNow = null
      return status
    },
    decide: () => merge({ needsDecision: false, state: 'syncing' }),
    signOut,
    setDiaryPassphrase: () => answered('setDiaryPassphrase', { diary: 'on' }),
    clearDiaryPassphrase: () => merge({ diary: 'needsPassphrase' }),
    resetDiaryCloud: () => answered('resetDiaryCloud', { diary: 'needsPassphrase' }),
  }

  return {
    control(command: FakeCommand) {
      if (command.clearCalls) calls = []
      if (command.results) results = { ...results, ...command.results }
      if (command.onNow) onNow = command.onNow
      if (command.status) merge(command.status)
      if (command.decision) tell('sync:needsDecision', { email: status.email })
      if (Object.keys(command).length === 0) merge()
      return { calls, status }
    },
    /** Answers a channel, named without its "sync:". */
    handle(name: string, arg: unknown): unknown {
      if (name !== 'status') calls = [...calls, { name, arg: arg ?? null }]
      return answers[name]?.() ?? status
    },
  }
}
