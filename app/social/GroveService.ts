import { setTimeout as wait } from 'node:timers/promises'
import type { SocialOperation } from '@bridge/appBridge.ts'
import type { GroveStatus, ServiceFailure, ServiceResult } from '@bridge/status.ts'
import type { Accounts } from '../accounts/accounts.ts'
import type { ServiceHost } from '../ServiceHost.ts'
import { createScheduler } from '../sync/CycleScheduler.ts'
import { createEngine, type GrovePart } from './engine/createEngine.ts'
import type { EngineOptions } from './engine/ground.ts'
import type { GroveCloud } from './GroveCloud.ts'
import { INTERVALS } from './rules/limits.ts'
import { mapSocialError, SocialError, toError } from './rules/socialError.ts'

const NUDGE_MS = 1500
/** How long a sign-out waits for a running cycle, and then for the last changes of shared goals; an end waits as long. */
const FLUSH_MS = 4000

const everyPart: readonly GrovePart[] = ['me', 'grove', 'inbox', 'members', 'checkins', 'habits', 'goals']

export type GroveOptions = {
  readonly host: ServiceHost
  readonly accounts: Accounts
  readonly cloud: GroveCloud
  /** The hosted cloud serves only an account that has a client; any other one serves everybody. */
  readonly isHosted: boolean
  readonly engineOptions?: Partial<EngineOptions>
}

type Payload = Readonly<Record<string, unknown>>
type Action = {
  readonly run: (payload: Payload) => object | Promise<object>
  /** Told at once when the action has succeeded. */
  readonly tells?: readonly GrovePart[]
  /** Whether a cycle follows at once. */
  readonly syncs?: boolean | ((answer: object) => boolean)
}

/** Requests that need an account and a cloud; the others answer in every state. */
type ActionName = Exclude<
  SocialOperation,
  'status' | 'setEnabled' | 'refresh' | 'getMe' | 'inbox' | 'members'
>

const noCounts = { requests: 0, invites: 0, leaves: 0 } as const

/** Runs Grove for whoever is signed in, answers the pages and tells them what has changed. */
export function createGroveService({ host, accounts, cloud, isHosted, engineOptions }: GroveOptions) {
  const { store, shell, tell, isVisible } = host
  const session = () => accounts.getSocialSession()
  let isEnabled = store.getSyncState('grove_enabled') !== '0'
  let served: string | null = null
  let hasSeenSession = false
  let running: Promise<{ readonly ok: boolean }> | null = null

  /** The one thing that Grove still does when it is switched off. */
  let isTakingBack = false

  const hasCloud = (): boolean => {
    const current = session()
    return current !== null && (!isHosted || current.client !== null)
  }
  const isUsable = () => isEnabled && hasCloud()
  const isOnline = () => shell.isOnline()
  const engine = createEngine({
    db: store,
    cloud,
    getUser: () => (isUsable() || isTakingBack ? session() : null),
    isOnline,
    ...engineOptions,
  })

  /** The fields stay in this order: the status is told when its text changes. */
  let status: GroveStatus = {
    state: 'signedOut',
    me: null,
    counts: noCounts,
    pendingShared: 0,
    queued: 0,
    lastRefreshedAt: null,
    error: null,
  }
  let lastTold = ''

  function set(change: Partial<Pick<GroveStatus, 'state' | 'error'>> = {}): GroveStatus {
    const isKnown = session() !== null
    status = {
      ...status,
      ...change,
      me: isKnown ? engine.me() : null,
      counts: isKnown ? engine.counts() : noCounts,
      pendingShared: isKnown ? engine.pendingShared() : 0,
      queued: isKnown ? engine.queueCount() : 0,
      lastRefreshedAt: isKnown ? engine.lastRefreshedAt() : null,
    }
    const text = JSON.stringify(status)
    if (text !== lastTold) {
      lastTold = text
      tell('social:status', status)
    }
    return status
  }
  const rest = () => set({ state: session() ? 'off' : 'signedOut', error: null })
  const guessed = () => set({ state: engine.me() ? 'ready' : 'needsProfile', error: null })

  /** Tells the pages which parts have changed, with everything that the engine has gathered meanwhile. */
  function tellParts(parts: readonly GrovePart[] = []): void {
    const { notices, applied } = engine.takeEvents()
    const told = new Set(parts)
    if (applied.length + notices.length > 0) told.add('goals')
    if (applied.length > 0) tell('social:applied', applied)
    if (told.size > 0) tell('social:changed', { parts: [...told], ...(notices.length > 0 && { notices }) })
  }

  async function runCycle(): Promise<{ readonly ok: boolean }> {
    if (!isUsable()) {
      rest()
      if (isEnabled || !hasCloud()) return { ok: true }
      isTakingBack = true
      const ok = await engine.takeBack().catch(() => false)
      isTakingBack = false
      if (ok && !isEnabled) endServing()
      return { ok }
    }
    if (!isOnline()) {
      set({ state: 'offline', error: null })
      return { ok: false }
    }
    try {
      const { state, changed } = await engine.cycle()
      set({ state, error: null })
      tellParts(changed)
      return { ok: true }
    } catch (thrown) {
      const { code, message, cause } = mapSocialError(thrown)
      // The account has left, or Grove was switched off: whoever did it has set the status.
      if (code === 'not_signed_in') {
        set()
        return { ok: true }
      }
      // The backend's own words may quote what people have written.
      if (code === 'unknown')
        console.warn('[social] cycle failed:', cause instanceof Error ? cause.message : 'an unknown failure')
      tellParts()
      set(
        code === 'offline' ? { state: 'offline', error: null } : { state: 'error', error: { code, message } },
      )
      return { ok: false }
    }
  }
  const run = () => (running ??= runCycle().finally(() => (running = null)))

  const scheduler = createScheduler({
    run,
    isOnline,
    isVisible,
    intervals: { ...INTERVALS, nudge: NUDGE_MS },
  })

  function serve(userId: string): void {
    served = userId
    engine.adopt(userId)
    scheduler.start()
    scheduler.now()
    guessed()
  }

  function stopServing(): void {
    served = null
    scheduler.stop()
  }

  /** Switched off, Grove still runs until friends have lost what was unticked. */
  function endServing(): void {
    stopServing()
    if (!engine.showsTooMuch()) return
    scheduler.start()
    scheduler.now()
  }

  function onSession(): void {
    const userId = session()?.userId
    if (userId) {
      hasSeenSession = true
      if (engine.dropOther(userId)) {
        stopServing()
        tellParts(everyPart)
      }
      if (isUsable()) {
        if (!scheduler.isActive() || served !== userId) serve(userId)
        return
      }
      // Switched off, everything stays, or is back after a sign-out. Without a cloud there is nothing to keep.
      if (isEnabled) {
        stopServing()
        engine.clearAll()
      } else {
        engine.adopt(userId)
        endServing()
      }
      tellParts()
      rest()
      return
    }
    stopServing()
    const hadGoals = store._transaction(() => {
      engine.parkShared()
      const dropped = engine.dropAllShared()
      engine.clearAll()
      return dropped > 0
    })
    if (hadGoals && hasSeenSession) tellParts(['goals'])
    hasSeenSession = false
    void running?.finally(() => {
      if (!session()) engine.clearAll()
    })
    rest()
  }

  /** The shared goals leave this PC with the sign-out, so their last changes get a short chance first. */
  async function beforeSignOut(): Promise<void> {
    if (!isUsable() || !isOnline()) return
    await Promise.race([running, wait(FLUSH_MS, undefined, { ref: false })])
    await Promise.race([engine.flushShared(), wait(FLUSH_MS, undefined, { ref: false })])
  }

  function setEnabled(wanted: unknown): GroveStatus {
    const isOn = ![false, 0, '0'].includes(wanted as never)
    if (isOn === isEnabled) return set()
    isEnabled = isOn
    store.setSyncState('grove_enabled', isOn ? '1' : '0')
    const userId = session()?.userId
    if (isOn && userId) engine.endPause(userId)
    if (isOn) onSession()
    else {
      endServing()
      rest()
    }
    return set()
  }

  const lists = ['grove', 'inbox'] as const
  const shared = ['members', 'checkins', 'habits', 'goals'] as const
  const actions: Readonly<Record<ActionName, Action>> = {
    startGrove: { run: engine.startGrove, tells: ['me'], syncs: true },
    saveMe: { run: engine.saveMe, tells: ['me'] },
    rotateCode: { run: engine.rotateCode, tells: ['me'] },
    markSeen: { run: engine.markSeen, tells: ['inbox'] },
    sendLeaf: { run: engine.sendLeaf, syncs: (answer) => 'queued' in answer && answer.queued === true },
    publishSnapshot: { run: engine.publishSnapshot, syncs: true },
    findByCode: { run: engine.findByCode },
    grove: { run: engine.grove },
    person: { run: engine.person },
    growWith: { run: engine.growWith, tells: lists },
    stopGrowingWith: { run: engine.stopGrowingWith, tells: lists },
    respond: { run: engine.respond, tells: lists },
    removeFollower: { run: engine.removeFollower, tells: lists },
    block: { run: engine.block, tells: lists },
    unblock: { run: engine.unblock, tells: lists },
    checkins: { run: engine.checkins },
    shareHabit: { run: engine.shareHabit, tells: ['members', 'habits'], syncs: true },
    invite: { run: engine.invite, tells: ['members'], syncs: true },
    respondInvite: {
      run: engine.respondInvite,
      tells: ['inbox', 'members', 'checkins', 'habits'],
      syncs: true,
    },
    leave: { run: engine.leave, tells: shared, syncs: true },
    removeMember: { run: engine.removeMember, tells: ['members'], syncs: true },
    endShare: { run: engine.endShare, tells: shared, syncs: true },
    shareGoal: { run: engine.shareGoal, tells: ['members', 'goals'], syncs: true },
    endedChoice: { run: engine.endedChoice, tells: ['members', 'goals', 'inbox'] },
    sharedGoals: { run: engine.sharedGoals },
    pause: { run: engine.pause, tells: ['me'] },
    forgetMe: {
      run: async () => {
        await engine.forgetMe()
        set({ state: 'needsProfile', error: null })
        tellParts(everyPart)
        return {}
      },
    },
  }

  async function answer(work: () => object | Promise<object>): Promise<ServiceResult> {
    try {
      if (!session()) throw new SocialError('not_signed_in')
      return { ok: true, ...(await work()) }
    } catch (thrown) {
      return { ok: false, error: toError(thrown) } satisfies ServiceFailure
    }
  }

  const act = ({ run: work, tells, syncs }: Action, payload: Payload): Promise<ServiceResult> =>
    answer(async () => {
      if (!isUsable()) throw new SocialError('unavailable', 'Grove is not available here.')
      const result = await work(payload)
      if (tells) tell('social:changed', { parts: tells })
      if (typeof syncs === 'function' ? syncs(result) : syncs) scheduler.now()
      tellParts()
      set(status.state === 'needsProfile' && engine.me() ? { state: 'ready' } : {})
      return result
    })

  const actionHandlers = Object.fromEntries(
    Object.entries(actions).map(([name, action]) => [
      name,
      (payload: unknown) => act(action, (payload ?? {}) as Payload),
    ]),
  ) as Record<ActionName, (payload: unknown) => Promise<ServiceResult>>

  return {
    scheduler,
    status: () => status,
    nudge: () => {
      if (isUsable()) scheduler.nudge()
    },

    /** For the pages, by the name of their request. */
    handlers: {
      status: () => set(),
      setEnabled,
      refresh: () => {
        scheduler.now()
        return status
      },
      getMe: () => answer(() => ({ me: engine.me() })),
      inbox: () =>
        answer(() => ({
          items: engine.inboxItems(),
          counts: engine.counts(),
          cachedAt: engine.lastRefreshedAt(),
        })),
      members: (payload) => answer(() => engine.members((payload ?? {}) as Payload)),
      ...actionHandlers,
    } satisfies Record<SocialOperation, (payload: unknown) => unknown>,

    /** Once it is known who is signed in. */
    start(): void {
      accounts.onBeforeSignOut(beforeSignOut)
      accounts.onSessionChange(onSession)
      onSession()
    },
    /** What was unticked a moment ago must not stay with friends until the next start. */
    async end(): Promise<void> {
      if (scheduler.isActive() && engine.showsTooMuch())
        await Promise.race([Promise.resolve(running).then(run), wait(FLUSH_MS, undefined, { ref: false })])
      scheduler.stop()
    },
  }
}
export type GroveService = ReturnType<typeof createGroveService>
