import { randomUUID } from 'node:crypto'
import { describe, expect, test } from 'vitest'
import type { GroveCloud } from '../GroveCloud.ts'
import { localDay } from '../rules/checkins.ts'
import { LIMITS } from '../rules/limits.ts'
import { SocialError } from '../rules/socialError.ts'
import { everyoneRefreshes, friends, shareWith, type Friend } from './testFriends.ts'

const two = async () => (await friends('Ada', 'Ben')) as [Friend, Friend]

/** Before the next calls of the operation reach the backend, `work` runs, or fails in their place. */
function beforeNext({ pc }: Friend, wanted: keyof GroveCloud, work: () => unknown, times = 1): void {
  let left = times
  pc.beforeCall = (operation) => operation === wanted && left-- > 0 && work()
}
const failWith = (code: string) => () => {
  throw new SocialError(code)
}
/** How a cycle ends: "ready", or the code that it fails with. */
const cycleOf = ({ engine }: Friend) =>
  engine.cycle().then(
    ({ state }) => state,
    ({ code }: SocialError) => code,
  )

describe('what was done offline', () => {
  async function withQueuedLeaves(count: number) {
    const [ada, ben] = await two()
    const send = (targetId: string) =>
      ada.engine.sendLeaf({ to: ben.userId, kind: 'step', targetId, word: 'nice' })
    ada.pc.online = false
    for (let place = 0; place < count; place++) await send(`step-${place}`)
    ada.pc.online = true
    const arrived = async () => {
      await ben.engine.cycle()
      return ben.engine.inboxItems().flatMap((item) => (item.kind === 'leaf' ? [item.targetId] : []))
    }
    return { ada, ben, send, arrived }
  }

  test.each<[code: string, cycle: string, waiting: number, arrived: string[]]>([
    ['not_allowed', 'ready', 0, ['step-1']],
    ['offline', 'offline', 2, []],
    ['auth', 'auth', 2, []],
    ['unavailable', 'unavailable', 2, []],
    ['rate_limited', 'ready', 2, []],
    ['unknown', 'ready', 2, []],
  ])('after "%s" the cycle ends %s and %i wait', async (code, cycle, waiting, sent) => {
    const { ada, arrived } = await withQueuedLeaves(2)
    beforeNext(ada, 'sendLeaf', failWith(code))
    expect([await cycleOf(ada), ada.engine.queueCount(), await arrived()]).toEqual([cycle, waiting, sent])
  })

  test.each([
    ['unknown', 0],
    ['offline', 1],
  ])('after the last try that fails with "%s", %i still wait', async (code, waiting) => {
    const { ada } = await withQueuedLeaves(1)
    beforeNext(ada, 'sendLeaf', failWith(code), Infinity)
    for (let time = 1; time < LIMITS.queueTries; time++) await cycleOf(ada)
    expect(ada.engine.queueCount()).toBe(1)
    await cycleOf(ada)
    expect(ada.engine.queueCount()).toBe(waiting)
  })

  test('is sent past entries that cannot be read', async () => {
    const { ada, send, arrived } = await withQueuedLeaves(0)
    ada.store.grove.socialQueuePush('leaf', null)
    ada.store.grove.socialQueuePush('of a later version', { ids: ['a'] })
    beforeNext(ada, 'sendLeaf', failWith('unavailable'))
    await send('last')
    beforeNext(ada, 'markSeen', failWith('offline'))
    expect([await cycleOf(ada), ada.engine.queueCount(), await arrived()]).toEqual(['ready', 0, ['last']])
  })

  test.each(['nobody', 'somebody else'])(
    'stays when %s is signed in by the time of the answer',
    async (who) => {
      const { ada, ben } = await withQueuedLeaves(2)
      beforeNext(ada, 'sendLeaf', () => (ada.pc.signedIn = who === 'nobody' ? null : ben.userId))
      expect([await cycleOf(ada), ada.engine.queueCount()]).toEqual(['not_signed_in', 2])
    },
  )

  test('is refused, not forgotten, once the queue is full', async () => {
    const { ada, send } = await withQueuedLeaves(0)
    ada.store._transaction(() => {
      for (let place = 1; place < LIMITS.queueMax; place++) ada.store.grove.socialQueuePush('seen', {})
    })
    ada.pc.online = false
    expect(await send('fits')).toMatchObject({ queued: true })
    await expect(send('too many')).rejects.toMatchObject({ code: 'limit' })
  })
})

describe('changes of a shared goal', () => {
  async function atOneGoal() {
    const [ada, ben] = await two()
    const goalId = await shareWith(ada, ben)
    const rename = (from: string, to: string) =>
      ada.store._run('UPDATE goal_steps SET title = ? WHERE title = ?', [to, from])
    const arrived = async () => {
      await ben.engine.cycle()
      const steps = ben.store._all<{ title: string }>('SELECT title FROM goal_steps ORDER BY order_index')
      return steps.map(({ title }) => title)
    }
    return { ada, ben, goalId, rename, arrived }
  }

  test.each<[keyof GroveCloud, string]>([
    ['sharedPush', 'offline'],
    ['sharedPush', 'auth'],
    ['sharedPush', 'rate_limited'],
    ['sharedPush', 'not_signed_in'],
    ['sharedDelete', 'unknown'],
  ])('wait for the next cycle when %s fails with "%s"', async (operation, code) => {
    const { ada, rename, arrived } = await atOneGoal()
    rename('Book 0', 'Renamed')
    ada.store._run("DELETE FROM goal_steps WHERE title = 'Book 1'")
    beforeNext(ada, operation, failWith(code))
    expect([await cycleOf(ada), await cycleOf(ada)]).toEqual([code, 'ready'])
    expect([await arrived(), ada.engine.pendingShared()]).toEqual([['Renamed', 'Book 2'], 0])
  })

  test.each<[keyof GroveCloud, string[]]>([
    ['sharedPush', ['Book 0', 'Book 2']],
    ['sharedDelete', ['Renamed', 'Book 1', 'Book 2']],
  ])('that %s refuses for good hold up nothing else', async (operation, titles) => {
    const { ada, rename, arrived } = await atOneGoal()
    rename('Book 0', 'Renamed')
    ada.store._run("DELETE FROM goal_steps WHERE title = 'Book 1'")
    beforeNext(ada, operation, failWith('not_allowed'))
    expect([await cycleOf(ada), ada.engine.pendingShared(), await arrived()]).toEqual(['ready', 0, titles])
  })

  test('made while an earlier one is on its way are sent too', async () => {
    const { ada, rename, arrived } = await atOneGoal()
    rename('Book 0', 'First')
    beforeNext(ada, 'sharedPush', () => rename('First', 'Second'))
    await everyoneRefreshes([ada], 2)
    expect(await arrived()).toContain('Second')
  })

  test('arrive also when they are more than one call may hold', async () => {
    const { ada, goalId, arrived } = await atOneGoal()
    const step = { goal_id: goalId, shared_id: goalId, title: 'More', done: 0 }
    ada.store._transaction(() => {
      for (let place = 0; place < 201; place++)
        ada.store._insertRow('goal_steps', { ...step, id: randomUUID() })
    })
    await ada.engine.cycle()
    expect(await arrived()).toHaveLength(204)
    ada.store._run("DELETE FROM goal_steps WHERE title = 'More'")
    await ada.engine.cycle()
    expect(await arrived()).toHaveLength(3)
  })

  test('wait while this PC does not know the goal, and a deleted line of the logbook waits for nothing', async () => {
    const { ada, goalId, rename, arrived } = await atOneGoal()
    const line = { id: 'line', goal_id: goalId, shared_id: goalId, type: 'note', created_at: '2026-03-01' }
    ada.store._insertRow('goal_activity', line)
    ada.store._run('DELETE FROM goal_activity')
    rename('Book 0', 'Renamed')
    ada.store.grove.socialCacheDelete('shared_items')
    await ada.engine.flushShared()
    expect(ada.engine.pendingShared()).toBe(1)
    await ada.engine.cycle()
    expect(await arrived()).toContain('Renamed')
  })

  test('are not sent once its owner has ended it', async () => {
    const { ada, ben, goalId } = await atOneGoal()
    await ada.engine.endShare({ itemId: goalId })
    await ben.engine.cycle()
    ben.store._run('UPDATE goal_steps SET done = 1')
    beforeNext(ben, 'sharedPush', failWith('unknown'))
    expect([await cycleOf(ben), ben.engine.pendingShared()]).toEqual(['ready', 3])
  })

  test('are pulled although what was remembered of the last pull cannot be read', async () => {
    const { ada, ben, rename, arrived } = await atOneGoal()
    for (const [place, text] of ['{"items":', 'null'].entries()) {
      ben.store.setSyncState('social_cursors', text)
      rename(`Book ${place}`, text)
      await ada.engine.cycle()
      expect(await arrived()).toContain(text)
    }
  })
})

test('a check-in reaches the buddy after a failure, and is taken back although the clock was', async () => {
  const [ada, ben] = await two()
  for (const { store } of [ada, ben]) store._insertRow('habits', { id: 'habit', title: 'Run' })
  const { itemId } = await ada.engine.shareHabit({ habitId: 'habit' })
  await ada.engine.invite({ itemId, userIds: [ben.userId] })
  await ben.engine.respondInvite({ itemId, accept: true, habitId: 'habit' })
  const seenByBen = async () => {
    await everyoneRefreshes([ada, ben])
    return (await ben.engine.checkins({ itemId })).days
  }
  const day = localDay(ada.pc.now - 2 * 86_400_000)
  ada.store._insertRow('habit_logs', { id: 'log', habit_id: 'habit', day, kind: 'done' })
  beforeNext(ada, 'sharedPush', failWith('offline'))
  expect(await cycleOf(ada)).toBe('offline')
  expect(await seenByBen()).toEqual({ [ada.userId]: { [day]: 'done' } })

  ada.pc.now -= 3_600_000
  ada.store._run('DELETE FROM habit_logs')
  expect(await seenByBen()).toEqual({})
})

test('an answer that comes after another account has signed in is not kept', async () => {
  const [ada, ben] = await two()
  const asked = ada.engine.person({ userId: ben.userId })
  ada.pc.signedIn = ben.userId
  await expect(asked).rejects.toMatchObject({ code: 'not_signed_in' })
  expect(ada.store.grove.socialCacheGet(`person:${ben.userId}`)).toBeNull()
})

test('without a person, a card, the network or an account, the backend is not even asked', async () => {
  const [ada, ben] = await two()
  const calls: string[] = []
  ada.pc.beforeCall = (operation) => calls.push(operation)
  const refusal = (userId: unknown) => ada.engine.growWith({ userId }).catch(({ code }: SocialError) => code)
  expect(await Promise.all([7, '', 'x'.repeat(65)].map(refusal))).toEqual(Array(3).fill('not_allowed'))
  ada.pc.online = false
  expect(await refusal(ben.userId)).toBe('offline')
  ada.engine.clearAll()
  expect(await refusal(ben.userId)).toBe('needs_profile')
  ada.pc.signedIn = null
  expect([await refusal(ben.userId), calls]).toEqual(['not_signed_in', []])
})
