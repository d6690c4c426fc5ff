import { afterEach, expect, test, vi } from 'vitest'
import { createFakeWorld } from '../simulated/createFakeWorld.ts'
import {
  addGoal,
  everyoneRefreshes,
  friendIn,
  friends,
  friendsAt,
  into,
  shareWith,
  type Friend,
} from './testFriends.ts'

afterEach(() => void vi.useRealTimers())

const refused = (code: string) => expect.objectContaining({ code })
const steps = ({ store }: Friend, goalId: string) =>
  store._all<{ id: string; title: string; done: number; done_by: string | null }>(
    'SELECT id, title, done, done_by FROM goal_steps WHERE goal_id = ? ORDER BY order_index, id',
    [goalId],
  )
const goals = ({ store }: Friend) =>
  store._all<{ id: string; shared_id: string | null }>('SELECT id, shared_id FROM goals ORDER BY title, id')
const coming = ({ engine }: Friend) => engine.inboxItems().map(({ kind }) => kind)

test('friends find each other by code; only news that is news reaches the bell', async () => {
  const world = createFakeWorld()
  const [ada, ben] = [await friendIn(world, 'Ada'), await friendIn(world, 'Ben')]
  await ben.engine.saveMe({ approveFollowers: false })
  const { person } = await ada.engine.findByCode({ code: ben.engine.me()?.codeText.toLowerCase() })
  expect(person).toMatchObject({ name: 'Ben', relation: 'none' })
  expect(await ada.engine.growWith({ userId: ben.userId })).toEqual({ status: 'accepted' })
  // The backend tells of it more than once, since every cursor lies a little behind.
  await everyoneRefreshes([ada, ben], 3)
  expect(coming(ada)).toEqual([])

  expect(await ben.engine.growWith({ userId: ada.userId })).toEqual({ status: 'pending' })
  await ada.engine.cycle()
  expect([coming(ada), ada.engine.counts().requests]).toEqual([['request'], 1])
  await ada.engine.respond({ userId: ben.userId, accept: true })
  expect(coming(ada)).toEqual([])
  await everyoneRefreshes([ben], 3)
  expect(coming(ben)).toEqual(['accepted'])
  await ben.engine.markSeen({ eventIds: [ben.engine.inboxItems()[0]!.id] })
  expect(coming(ben)).toEqual([])
})

test('who deletes their Grove data takes the news of them along, on their other PC too', async () => {
  const world = createFakeWorld()
  const [ada, ben] = (await friendsAt(into(world), 'Ada', 'Ben')) as [Friend, Friend]
  await everyoneRefreshes([ada, ben])
  expect([coming(ada), coming(ben)]).toEqual([['accepted'], ['accepted']])
  await world.cloudFor(() => ben.userId).forgetMe()
  await everyoneRefreshes([ada, ben])
  await ben.engine.startGrove({ displayName: 'Ben' })
  await everyoneRefreshes([ada, ben], 2)
  expect([coming(ada), coming(ben)]).toEqual([[], []])
})

test('what is done offline is sent later, once; what is read offline is what was known', async () => {
  const [ada, ben] = (await friends('Ada', 'Ben')) as [Friend, Friend]
  const leaf = { to: ben.userId, kind: 'profile', targetId: 'me', word: 'nice' }
  ada.pc.online = false
  expect(await ada.engine.sendLeaf(leaf)).toEqual({ queued: true, sent: false })
  expect(await ada.engine.grove()).toMatchObject({ stale: true, following: [{ name: 'Ben' }] })
  await expect(ada.engine.growWith({ userId: ben.userId })).rejects.toEqual(refused('offline'))
  await expect(ada.engine.findByCode({ code: '1234567' })).rejects.toEqual(refused('not_found'))
  expect(await ada.engine.pause()).toEqual({ findable: false, snapshot: false })
  ada.pc.online = true
  await everyoneRefreshes([ada, ben])
  expect([ada.engine.queueCount(), coming(ben)]).toEqual([0, ['leaf', 'accepted']])
  await expect(ada.engine.sendLeaf({ ...leaf, targetId: 'x'.repeat(81) })).rejects.toEqual(
    refused('not_allowed'),
  )
})

test('a friend who sends odd things shows as a friend, not as a fault', async () => {
  const world = createFakeWorld()
  const [ada, ben] = [await friendIn(world, 'Ada'), await friendIn(world, 'Ben')]
  const person = world._state().people.get(ben.userId)!
  Object.assign(person, { display_name: { evil: true }, avatar: 'https://elsewhere.example/seen.png' })
  world._state().snapshots.set(ben.userId, { identity: 'no list', level: 4, diary: 'x' })
  await ben.engine.growWith({ userId: ada.userId })
  await ada.engine.respond({ userId: ben.userId, accept: true })
  await ben.engine.saveMe({ approveFollowers: false })
  await ada.engine.growWith({ userId: ben.userId })
  const { following } = await ada.engine.grove()
  expect(following).toMatchObject([{ name: 'Someone', avatar: null, snapshot: { level: 4 } }])
  expect(following[0]!.snapshot).toEqual({ level: 4 })
})

test.each(['goal/with?path', '__proto__', 'constructor'])(
  'an invitation to "%s", which could be neither opened nor left, never shows',
  async (itemId) => {
    const world = createFakeWorld()
    const [ada, ben] = (await friendsAt(into(world), 'Ada', 'Ben')) as [Friend, Friend]
    const cloud = world.cloudFor(() => ben.userId)
    await cloud.sharedCreate(itemId, 'goal', 'Odd')
    await cloud.sharedInvite(itemId, ada.userId)
    await ada.engine.cycle()
    expect(coming(ada)).not.toContain('invite')
  },
)

test.each([
  ['two minutes ahead', 120_000],
  ['two minutes behind', -120_000],
  ['two months ahead', 60 * 86_400_000],
])('news arrive once on a PC whose clock is %s', async (_how, error) => {
  const world = createFakeWorld()
  const [ada, ben] = [await friendIn(world, 'Ada'), await friendIn(world, 'Ben')]
  ada.pc.now += error
  await ada.engine.cycle()
  await ada.engine.growWith({ userId: ben.userId })
  await ben.engine.respond({ userId: ada.userId, accept: true })
  await ada.engine.cycle()
  expect(coming(ada)).toEqual(['accepted'])
  // The backend's own clock goes on between two looks.
  vi.useFakeTimers({ now: Date.now() + 60_000, toFake: ['Date'] })
  await ada.engine.cycle()
  await ada.engine.markSeen({ eventIds: ada.engine.inboxItems().map(({ id }) => id) })
  await ada.engine.cycle()
  expect(coming(ada)).toEqual([])
})

test('a snapshot waits its turn, but a field that was taken off leaves at once', async () => {
  const world = createFakeWorld()
  const ada = await friendIn(world, 'Ada')
  const shown = () => world._state().snapshots.get(ada.userId)
  const publish = async (data: object) => {
    ada.engine.publishSnapshot({ data })
    await ada.engine.cycle()
    return shown()
  }
  expect(await publish({ level: 1, since: '2026-01' })).toEqual({ level: 1, since: '2026-01' })
  expect(await publish({ level: 2, since: '2026-01' })).toEqual({ level: 1, since: '2026-01' })
  expect(await publish({ level: 2 })).toEqual({ level: 2 })
  ada.pc.now += 600_000
  expect(await publish({ level: 3 })).toEqual({ level: 3 })
})

test('a shared goal is the same for all; a tick carries its name and pays nobody', async () => {
  const [ada, ben] = (await friends('Ada', 'Ben')) as [Friend, Friend]
  const goalId = await shareWith(ada, ben)
  expect(steps(ben, goalId).map(({ title }) => title)).toEqual(['Book 0', 'Book 1', 'Book 2'])
  const [first, second] = steps(ben, goalId)
  ben.store._run('UPDATE goal_steps SET done = 1, done_at = ? WHERE id = ?', [
    new Date().toISOString(),
    first!.id,
  ])
  ben.store._run('DELETE FROM goal_steps WHERE id = ?', [second!.id])
  await everyoneRefreshes([ben, ada])
  expect(steps(ada, goalId)).toMatchObject([{ done: 1, done_by: ben.userId }, { done: 0 }])
  expect(steps(ben, goalId)).toMatchObject([{ done: 1, done_by: null }, { done: 0 }])
  expect(ada.store._all('SELECT * FROM reward_ledger')).toEqual([])
  expect(ada.engine.takeEvents().applied).toContain('goal_steps')
  expect(ada.engine.pendingShared()).toBe(0)
})

test('whoever leaves with a copy has one, even if the answer got lost', async () => {
  const [ada, ben] = (await friends('Ada', 'Ben')) as [Friend, Friend]
  const goalId = await shareWith(ada, ben)
  ben.store._run('UPDATE goal_steps SET done = 1 WHERE id = ?', [steps(ben, goalId)[0]!.id])
  await everyoneRefreshes([ben, ada])

  const work = ada.engine.leave({ itemId: goalId, keepCopy: true })
  ada.pc.losesAnswer = 'sharedLeave'
  await expect(work).rejects.toEqual(refused('offline'))
  await everyoneRefreshes([ada, ben])
  const [copy] = goals(ada)
  expect([goals(ada).length, copy?.shared_id]).toEqual([1, null])
  // What a friend has done is open in my copy.
  expect(steps(ada, copy!.id).map(({ done }) => done)).toEqual([0, 0, 0])
  expect(ben.engine.takeEvents().notices).toMatchObject([{ type: 'owner', mine: true, ownerName: 'Ben' }])
})

test('an ended goal stays until the person has chosen; a removed member loses it', async () => {
  const [ada, ben, chen] = (await friends('Ada', 'Ben', 'Chen')) as [Friend, Friend, Friend]
  const goalId = await shareWith(ada, ben, chen)
  await ada.engine.removeMember({ itemId: goalId, userId: chen.userId })
  // It waits until it is seen, also when this PC has been off for longer than other news are kept.
  vi.useFakeTimers({ now: Date.now() + 60 * 86_400_000, toFake: ['Date'] })
  const kept = await ada.engine.endShare({ itemId: goalId })
  expect(goals(ada)).toEqual([{ id: kept.goalId, shared_id: null }])
  await everyoneRefreshes([ben, chen], 2)
  const news = ({ engine }: Friend) =>
    engine.inboxItems().flatMap((item) => (item.kind === 'goal' ? [item.notice.type] : []))
  expect([news(ben), news(chen)]).toEqual([['ended'], ['removed']])
  expect(chen.engine.takeEvents().notices).toMatchObject([{ type: 'removed', itemId: goalId }])
  expect(goals(chen)).toEqual([])
  expect(ben.engine.takeEvents().notices).toMatchObject([{ type: 'ended', by: ada.userId }])
  expect(goals(ben)).toEqual([{ id: goalId, shared_id: goalId }])
  await ben.engine.endedChoice({ itemId: goalId, keep: false })
  expect(goals(ben)).toEqual([])
  await chen.engine.markSeen({ eventIds: chen.engine.inboxItems().map(({ id }) => id) })
  await everyoneRefreshes([ben, chen])
  expect([news(ben), news(chen)]).toEqual([[], []])
})

test('a goal that I left on another PC stays here only while a copy with my unsent changes may come', async () => {
  const world = createFakeWorld()
  const [ada, ben] = (await friendsAt(into(world), 'Ada', 'Ben')) as [Friend, Friend]
  const goalId = await shareWith(ada, ben)
  ben.store.setSyncState('enabled', '1')
  await world.cloudFor(() => ben.userId).sharedLeave(goalId)
  ben.store._run('UPDATE goal_steps SET done = 1')
  await everyoneRefreshes([ben], 2)
  expect(goals(ben)).toEqual([{ id: goalId, shared_id: goalId }])
  ben.pc.now += 11 * 60_000
  await everyoneRefreshes([ben])
  expect([goals(ben), ben.engine.pendingShared()]).toEqual([[], 0])
})

test('somebody who no longer owns a goal cannot end it, and keeps it', async () => {
  const [ada, ben] = (await friends('Ada', 'Ben')) as [Friend, Friend]
  const goalId = await shareWith(ada, ben)
  const before = ada.store.grove.socialCacheGet('shared_items')!.value
  await ada.engine.leave({ itemId: goalId, keepCopy: false })
  await ben.engine.invite({ itemId: goalId, userIds: [ada.userId] })
  await ben.engine.cycle()
  await ben.engine.invite({ itemId: goalId, userIds: [ada.userId] })
  await ada.engine.respondInvite({ itemId: goalId, accept: true })
  await ada.engine.cycle()
  // As a PC that was offline while the goal changed hands.
  ada.store.grove.socialCacheSet('shared_items', before)
  await expect(ada.engine.endShare({ itemId: goalId })).rejects.toEqual(refused('not_allowed'))
  expect(goals(ada)).toHaveLength(1)
  await everyoneRefreshes([ada, ben])
  expect(goals(ben)).toHaveLength(1)
})

test('habit buddies see each other by day, and the days together never go down', async () => {
  const [ada, ben] = (await friends('Ada', 'Ben')) as [Friend, Friend]
  const addHabit = ({ store }: Friend, days: readonly string[]) => {
    store._insertRow('habits', { id: 'habit', title: 'Run', cue: 'secret' })
    for (const day of days)
      store._insertRow('habit_logs', {
        id: day,
        habit_id: 'habit',
        day,
        kind: 'done',
        completed_at: `${day}T12:00:00.000Z`,
      })
  }
  const day = (ago: number) => new Date(Date.now() - ago * 86_400_000).toLocaleDateString('sv')
  // Both ran yesterday too, but not together yet.
  addHabit(ada, [day(0), day(1)])
  addHabit(ben, [day(0), day(1)])
  const { itemId } = await ada.engine.shareHabit({ habitId: 'habit' })
  expect(await ada.engine.shareHabit({ habitId: 'habit' })).toEqual({ itemId, existing: true })
  await ada.engine.invite({ itemId, userIds: [ben.userId, ben.userId] })
  await ben.engine.cycle()
  expect(JSON.stringify(ben.engine.inboxItems())).not.toContain('secret')
  await ben.engine.respondInvite({ itemId, accept: true, habitId: 'habit' })
  await everyoneRefreshes([ben, ada, ben])
  expect(ada.engine.inboxItems()).toMatchObject([{ kind: 'joined', name: 'Ben', title: 'Run' }, {}])
  expect(await ada.engine.checkins({ itemId })).toMatchObject({
    days: { [ben.userId]: { [day(0)]: 'done', [day(1)]: 'done' } },
    together: 1,
  })
  ben.store._run('DELETE FROM habit_logs WHERE day = ?', [day(0)])
  await everyoneRefreshes([ben, ada])
  const { days, together } = await ada.engine.checkins({ itemId })
  expect([days[ben.userId], together]).toEqual([{ [day(1)]: 'done' }, 1])
  expect(ada.store._all('SELECT * FROM habit_logs')).toHaveLength(2)
})

test('another account on the same PC takes nothing from the first, nor from its friends', async () => {
  const [ada, ben] = (await friends('Ada', 'Ben')) as [Friend, Friend]
  const goalId = await shareWith(ada, ben)
  ada.pc.signedIn = 'somebody-else'
  await ada.engine.cycle()
  expect([goals(ada), ada.engine.me(), ada.engine.inboxItems()]).toEqual([[], null, []])
  ada.pc.signedIn = ada.userId
  await everyoneRefreshes([ada, ben, ada])
  expect(steps(ada, goalId)).toHaveLength(3)
  expect(steps(ben, goalId)).toHaveLength(3)
})

test('changes that a lost session left unsent wait for the same account', async () => {
  const [ada, ben] = (await friends('Ada', 'Ben')) as [Friend, Friend]
  const goalId = await shareWith(ada, ben)
  ada.store._run("UPDATE goal_steps SET title = 'Written late' WHERE id = ?", [steps(ada, goalId)[0]!.id])
  const endSession = () => {
    ada.pc.signedIn = null
    ada.engine.parkShared()
    ada.engine.dropAllShared()
    ada.engine.clearAll()
  }
  endSession()
  expect(goals(ada)).toEqual([])
  ada.pc.signedIn = ada.userId
  await everyoneRefreshes([ada, ada, ben])
  expect(steps(ben, goalId)[0]!.title).toBe('Written late')
})

test('a sign-out in the middle of a cycle writes nothing more', async () => {
  const [ada] = (await friends('Ada', 'Ben')) as [Friend, Friend]
  const before = ada.engine.lastRefreshedAt()
  ada.pc.now += 5000
  const cycle = ada.engine.cycle()
  ada.pc.signedIn = null
  await expect(cycle).rejects.toEqual(refused('not_signed_in'))
  expect(ada.engine.lastRefreshedAt()).toBe(before)
})

test('a goal that cannot be turned into a shared one stays as it was', async () => {
  const [ada] = (await friends('Ada', 'Ben')) as [Friend, Friend]
  const goalId = addGoal(ada.store)
  ada.store._exec(
    `CREATE TRIGGER full BEFORE DELETE ON goals BEGIN SELECT RAISE(ABORT, 'The disk is full'); END`,
  )
  await expect(ada.engine.shareGoal({ goalId })).rejects.toThrow('full')
  expect(goals(ada)).toEqual([{ id: goalId, shared_id: null }])
  expect((await ada.engine.sharedGoals()).items).toEqual([])
})
