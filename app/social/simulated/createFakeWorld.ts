import { isValidCode } from '@bridge/groveRules.ts'
import type { GroveCloud } from '../GroveCloud.ts'
import { createControl, type FakeCommand } from './control.ts'
import { peopleRules, refuse } from './peopleCloud.ts'
import { sharedRules } from './sharedCloud.ts'
import { SEED, World, type CallLog } from './world.ts'

export type { FakeCommand } from './control.ts'

/** The account that the simulated account service knows from the start. */
const EXISTING_USER = 'fake-user-existing'

/** A backend in memory, with the rules of the real one and a few people who live in it. */
export function createFakeWorld(getUserId: () => string | null = () => EXISTING_USER) {
  const world = new World()
  const calls: CallLog = []
  const rules = { ...peopleRules(world), ...sharedRules(world) }

  const enter =
    (whoCalls: () => string | null, name: string, rule: (me: string, ...args: never[]) => unknown) =>
    async (...args: unknown[]): Promise<unknown> => {
      calls.push({ name, args: { ...args } })
      if (world.offline) refuse('offline')
      const me = whoCalls() ?? refuse('not_signed_in')
      return structuredClone(rule(me, ...(args as never[])))
    }

  const cloudFor = (whoCalls: () => string | null): GroveCloud =>
    Object.fromEntries(
      Object.entries(rules).map(([name, rule]) => [name, enter(whoCalls, name, rule)]),
    ) as unknown as GroveCloud

  return {
    cloud: cloudFor(getUserId),
    /** For several people in one world. */
    cloudFor,
    control: createControl(world, calls, getUserId) as (command?: FakeCommand) => object,
    _state: () => ({
      people: world.people,
      follows: world.follows,
      blocks: world.blocks,
      leaves: world.leaves,
      snapshots: world.snapshots,
      items: world.items,
      members: world.members,
      checkins: world.checkins,
    }),
    isValidSeedCodes: (): boolean => Object.values(SEED).every(({ code }) => isValidCode(code)),
  }
}
export type FakeWorld = ReturnType<typeof createFakeWorld>
