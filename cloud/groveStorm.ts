import { randomUUID } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import { expect } from 'vitest'
import { seededRandom } from '../src/random/seeded.ts'
import { mapSocialError } from '../app/social/rules/socialError.ts'
import { everyoneRefreshes, shareWith, type Friend } from '../app/social/engine/testFriends.ts'

/** More of them after a change of the engine: `PELLMORA_SEEDS=1-200`. */
export function stormSeeds(): readonly number[] {
  const [first = 1, last = first] = (process.env.PELLMORA_SEEDS ?? '1-3').split('-').map(Number)
  return Array.from({ length: last - first + 1 }, (_, index) => first + index)
}

const MOVES = 60

const tables = ['goals', 'goal_phases', 'goal_steps', 'goal_activity'] as const
/** The goal as the members see it: the same people, whoever looks. */
function goalOf({ store, userId }: Friend, itemId: string) {
  const who = (id: unknown) => (id === null ? userId : id || 'nobody')
  const rows = tables.map((table) =>
    store._all(`SELECT * FROM ${table} WHERE shared_id = ? ORDER BY id`, [itemId]).map((row) => ({
      id: row['id'],
      title: row['title'],
      done: row['done'],
      done_by: row['done'] ? who(row['done_by']) : null,
      assignee: table === 'goal_steps' ? who(row['assignee_id']) : null,
      payload: row['payload'],
    })),
  )
  return rows.flat().length > 0 ? rows : null
}

/** Three friends who share a goal do whatever comes to their minds, on PCs that fail them. */
export async function playStorm(seed: number, people: readonly Friend[]): Promise<void> {
  const random = seededRandom(seed)
  const pick = <Entry>(from: readonly Entry[]): Entry => from[Math.floor(random() * from.length)]!
  const itemId = await shareWith(people[0]!, people[1]!, people[2]!)

  const ofStep = (change: (person: Friend, id: string) => void) => (person: Friend) => {
    const steps = person.store._all<{ id: string }>('SELECT id FROM goal_steps WHERE shared_id = ?', [itemId])
    if (steps.length > 0) change(person, pick(steps).id)
  }
  const ask = (work: (person: Friend, other: Friend) => Promise<unknown>) => async (person: Friend) => {
    const other = pick(people.filter((one) => one !== person))
    // A refusal is an answer; anything else is a fault.
    await work(person, other).catch((error) => expect(mapSocialError(error).code).not.toBe('unknown'))
  }
  const refresh = ask(({ engine }) => engine.cycle())
  const moves: readonly ((person: Friend) => unknown)[] = [
    refresh,
    refresh,
    refresh,
    ofStep(({ store }, id) =>
      store._run('UPDATE goal_steps SET done = 1 - done, done_by = NULL WHERE id = ?', [id]),
    ),
    ofStep(({ store }, id) =>
      store._run('UPDATE goal_steps SET title = ? WHERE id = ?', [`Step ${random()}`, id]),
    ),
    ofStep(({ store }, id) => store._run('DELETE FROM goal_steps WHERE id = ?', [id])),
    ({ store }) => {
      if (!store.sharedGoals.getSharedRow('goals', itemId)) return
      const row = { goal_id: itemId, shared_id: itemId }
      store._insertRow('goal_steps', { id: randomUUID(), ...row, title: 'New', done: 0, order_index: 9 })
      store._insertRow('goal_activity', {
        id: randomUUID(),
        ...row,
        created_at: new Date().toISOString(),
        type: 'note',
        payload: '{"text":"Hi"}',
      })
    },
    ({ store }) => store._run('UPDATE goals SET title = ? WHERE id = ?', [`Goal ${random()}`, itemId]),
    ({ pc }) => (pc.online = !pc.online),
    ({ pc }) => (pc.losesAnswer = true),
    ask(({ engine }, { userId }) => engine.invite({ itemId, userIds: [userId] })),
    ask(({ engine }) => engine.respondInvite({ itemId, accept: true })),
    ...(random() < 0.7
      ? [
          ask(({ engine }) => engine.leave({ itemId, keepCopy: random() < 0.5 })),
          ask(({ engine }, { userId }) => engine.removeMember({ itemId, userId })),
        ]
      : []),
    ask(({ engine }, { userId }) => engine.growWith({ userId })),
    ask(({ engine }, { userId }) => engine.respond({ userId, accept: random() < 0.8 })),
    ...(random() < 0.5
      ? [
          ask(({ engine }, { userId }) => engine.stopGrowingWith({ userId })),
          ask(({ engine }, { userId }) => engine.block({ userId })),
          ask(({ engine }, { userId }) => engine.unblock({ userId })),
        ]
      : []),
    ...(random() < 0.2 ? [ask(({ engine }) => engine.endShare({ itemId, keepCopy: random() < 0.5 }))] : []),
  ]
  for (let move = 0; move < MOVES; move++) {
    await pick(moves)(pick(people))
    // Two edits in the same millisecond are nobody's everyday case.
    await wait(2)
  }

  for (const { pc } of people) Object.assign(pc, { online: true, losesAnswer: false })
  await everyoneRefreshes(people, 4)
  // An ended goal stays, as it was, until each member has answered.
  for (const { engine } of people)
    for (const { id, ended } of (await engine.sharedGoals()).items)
      if (ended) await engine.endedChoice({ itemId: id, keep: false })
  const members = (person: Friend) =>
    person.store.grove.socialCacheGet('shared_items')?.value as object | undefined
  const active = people.filter((person) => Object.hasOwn(members(person) ?? {}, itemId))
  const seen = active.map((person) => goalOf(person, itemId))
  for (const goal of seen) expect(goal, `seed ${seed}`).toEqual(seen[0])
  for (const person of people) {
    if (!active.includes(person)) expect(goalOf(person, itemId), `seed ${seed}, ${person.name}`).toBeNull()
    expect(person.engine.pendingShared(), `seed ${seed}`).toBe(0)
    expect(person.store._all('SELECT * FROM reward_ledger')).toEqual([])
  }
}
