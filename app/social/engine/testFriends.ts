import { randomUUID } from 'node:crypto'
import type { DatabaseManager } from '../../database/DatabaseManager.ts'
import { openStore } from '../../database/testStore.ts'
import type { GroveCloud } from '../GroveCloud.ts'
import { SocialError } from '../rules/socialError.ts'
import { createFakeWorld, type FakeWorld } from '../simulated/createFakeWorld.ts'
import { createEngine, type GroveEngine } from './createEngine.ts'

/** One person at one PC, whose account, network and answers a test can take away. */
export type Friend = {
  readonly name: string
  readonly userId: string
  readonly store: DatabaseManager
  readonly engine: GroveEngine
  readonly pc: {
    signedIn: string | null
    online: boolean
    now: number
    /** Lets the next call, or the next of this operation, reach the backend, but not its answer this PC. */
    losesAnswer: boolean | keyof GroveCloud
    /** Hears of each call before the backend does; what it throws is the answer. */
    beforeCall?: (operation: keyof GroveCloud) => unknown
  }
}

/** Makes an account; its cloud answers for whoever is signed in. */
export type Enter = (name: string) => Promise<{
  readonly userId: string
  readonly cloudFor: (getUserId: () => string | null) => GroveCloud
}>

/** The cloud as a PC reaches it: every call passes `line`. */
export const overLine = (
  cloud: GroveCloud,
  line: (operation: keyof GroveCloud, call: () => Promise<unknown>) => Promise<unknown>,
): GroveCloud =>
  Object.fromEntries(
    Object.entries(cloud).map(([operation, call]) => [
      operation,
      (...args: never[]) =>
        line(operation as keyof GroveCloud, () => (call as (...given: never[]) => Promise<unknown>)(...args)),
    ]),
  ) as unknown as GroveCloud

export const into =
  (world: FakeWorld): Enter =>
  async (name) => ({ userId: `${name}-${randomUUID()}`, cloudFor: world.cloudFor })

export const friendIn = (world: FakeWorld, name: string): Promise<Friend> => friendAt(into(world), name)

async function friendAt(enter: Enter, name: string): Promise<Friend> {
  const { userId, cloudFor } = await enter(name)
  const store = await openStore()
  const pc: Friend['pc'] = { signedIn: userId, online: true, now: Date.now(), losesAnswer: false }
  const cloud = overLine(
    cloudFor(() => pc.signedIn),
    async (operation, call) => {
      pc.beforeCall?.(operation)
      if (!pc.online) throw new SocialError('offline')
      const answer = await call()
      if (pc.losesAnswer !== true && pc.losesAnswer !== operation) return answer
      pc.losesAnswer = false
      throw new SocialError('offline')
    },
  )
  const engine = createEngine({
    db: store,
    cloud,
    getUser: () => (pc.signedIn ? { userId: pc.signedIn } : null),
    isOnline: () => pc.online,
    now: () => pc.now,
  })
  await engine.startGrove({ displayName: name, avatar: 'mascot:fox' })
  await engine.cycle()
  return { name, userId, store, engine, pc }
}

/** People who all follow each other. */
export const friends = (...names: readonly string[]): Promise<Friend[]> =>
  friendsAt(into(createFakeWorld()), ...names)

export async function friendsAt(enter: Enter, ...names: readonly string[]): Promise<Friend[]> {
  const people: Friend[] = []
  for (const name of names) people.push(await friendAt(enter, name))
  for (const one of people)
    for (const other of people)
      if (one !== other) {
        await one.engine.growWith({ userId: other.userId })
        await other.engine.respond({ userId: one.userId, accept: true })
      }
  return people
}

export async function everyoneRefreshes(people: readonly Friend[], times = 1): Promise<void> {
  for (let time = 0; time < times; time++) for (const { engine } of people) await engine.cycle()
}

export function addGoal(store: DatabaseManager, title = 'Read 12 books'): string {
  const id = randomUUID()
  store._insertRow('goals', { id, title, status: 'active', created_at: new Date().toISOString() })
  for (const order of [0, 1, 2])
    store._insertRow('goal_steps', {
      id: randomUUID(),
      goal_id: id,
      title: `Book ${order}`,
      done: 0,
      order_index: order,
    })
  return id
}

/** A goal that all of them share; its id. */
export async function shareWith(owner: Friend, ...members: readonly Friend[]): Promise<string> {
  const { goalId } = await owner.engine.shareGoal({ goalId: addGoal(owner.store) })
  await owner.engine.invite({ itemId: goalId, userIds: members.map(({ userId }) => userId) })
  for (const member of members) await member.engine.respondInvite({ itemId: goalId, accept: true })
  await everyoneRefreshes([owner, ...members], 2)
  return goalId
}
