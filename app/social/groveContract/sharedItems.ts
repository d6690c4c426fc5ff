import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import type { SharedPage } from '../GroveCloud.ts'
import { later, refused, statusOf, type Visitor, type Visitors } from './visitors.ts'

/** Goals and habits that people keep together. */
export function testSharedItems({ withCard, befriend, shareGoal }: Visitors): void {
  test('only the owner invites, only friends, and only as many as there is room for', async () => {
    const owner = await withCard('Ada')
    const id = randomUUID()
    await expect(owner.cloud.sharedCreate('short', 'habit', 'Run')).rejects.toEqual(refused('not_allowed'))
    await owner.cloud.sharedCreate(id, 'habit', 'Run')
    expect(await owner.cloud.sharedCreate(id, 'habit', 'Twice')).toBe(true)
    const [ben, chen, dee, eli] = [
      await withCard('Ben'),
      await withCard('Chen'),
      await withCard('Dee'),
      await withCard('Eli'),
    ]
    await expect(owner.cloud.sharedInvite(id, ben.userId)).rejects.toEqual(refused('not_allowed'))
    for (const friend of [ben, chen, dee, eli]) await befriend(owner, friend)
    for (const friend of [ben, chen, dee])
      expect(await owner.cloud.sharedInvite(id, friend.userId)).toBe('invited')
    await expect(owner.cloud.sharedInvite(id, eli.userId)).rejects.toEqual(refused('limit'))
    expect(await ben.cloud.sharedRespond(id, false)).toBe(true)
    expect(await ben.cloud.sharedRespond(id, true)).toBe(false)
    expect(await owner.cloud.sharedInvite(id, ben.userId)).toBe('invited')
    expect(await chen.cloud.sharedRespond(id, true)).toBe(true)
    await expect(chen.cloud.sharedInvite(id, eli.userId)).rejects.toEqual(refused('not_allowed'))
    await expect(chen.cloud.sharedRemoveMember(id, dee.userId)).rejects.toEqual(refused('not_allowed'))
    expect(await chen.cloud.sharedEnd(id)).toBe(false)
    await expect(eli.cloud.sharedCreate(id, 'habit', 'Mine now')).rejects.toEqual(refused('not_allowed'))
  })

  test('an invitation lets nobody in after the end of the sharing, of its last member or of the friendship', async () => {
    const [ada, ben, chen] = [await withCard('Ada'), await withCard('Ben'), await withCard('Chen')]
    await befriend(ada, ben)
    await befriend(chen, ben)
    const [ended, left, ofStranger] = [await shareGoal(ada), await shareGoal(ada), await shareGoal(ada, chen)]
    const [open, handedOn] = [await shareGoal(ada), await shareGoal(chen, ada)]
    const all = [ended, left, ofStranger, open, handedOn]
    for (const id of all) await (id === handedOn ? chen : ada).cloud.sharedInvite(id, ben.userId)
    const invites = async () => (await ben.cloud.inbox(null)).invites!.map(({ itemId }) => itemId)
    expect(await invites()).toEqual(all)

    await ada.cloud.sharedEnd(ended)
    await ada.cloud.sharedLeave(left)
    await ben.cloud.removeFollower(chen.userId)
    await ada.cloud.sharedLeave(ofStranger)
    await chen.cloud.sharedLeave(handedOn)
    expect(await invites()).toEqual([open, handedOn])
    for (const id of [ended, left, ofStranger]) {
      expect(await ben.cloud.sharedRespond(id, true)).toBe(false)
      expect(await ben.cloud.sharedPull({}, 500, id)).toEqual({})
    }
    await ben.cloud.stopFollowing(ada.userId)
    expect((await ben.cloud.sharedPull()).items).toEqual([])
    expect(await ben.cloud.sharedRespond(open, true)).toBe(false)
    await befriend(ada, ben)
    expect(await ben.cloud.sharedRespond(open, true)).toBe(true)
  })

  test('an owner keeps thirty things with others at most; ending one makes room', async () => {
    const { cloud } = await withCard('Ada')
    const ids = Array.from({ length: 30 }, () => randomUUID())
    for (const id of ids) await cloud.sharedCreate(id, 'goal', 'One of many')
    await expect(cloud.sharedCreate(randomUUID(), 'goal', 'One more')).rejects.toEqual(refused('limit'))
    expect(await cloud.sharedEnd(ids[0]!)).toBe(true)
    expect(await cloud.sharedCreate(randomUUID(), 'goal', 'One more')).toBe(true)
  })

  test('partners see check-ins; nobody else does, and nobody checks in for another', async () => {
    const [ada, ben, eve] = [await withCard('Ada'), await withCard('Ben'), await withCard('Eve')]
    const item_id = await shareGoal(ada, ben)
    const row = { item_id, day: '2026-03-01', kind: 'done', updated_at: later(0), deleted_at: null }
    expect(await ben.cloud.sharedPush('habit_checkins', [{ ...row, user_id: ada.userId }])).toBe(1)
    expect(await eve.cloud.sharedPush('habit_checkins', [row])).toBe(0)
    expect(
      await ben.cloud.sharedPush('habit_checkins', [{ ...row, kind: 'skip', updated_at: later(1) }]),
    ).toBe(0)
    expect((await ada.cloud.sharedPull()).habit_checkins).toMatchObject([
      { user_id: ben.userId, day: '2026-03-01', kind: 'done' },
    ])
    expect(await eve.cloud.sharedPull({}, 500, item_id)).toEqual({})
    expect((await eve.cloud.sharedPull()).habit_checkins ?? []).toEqual([])
    const tooMany = Array.from({ length: 201 }, () => row)
    await expect(ben.cloud.sharedPush('habit_checkins', tooMany)).rejects.toEqual(refused('not_allowed'))
  })

  test('of two edits the newer one stays, a deleted step comes back with a newer one', async () => {
    const [ada, ben, eve] = [await withCard('Ada'), await withCard('Ben'), await withCard('Eve')]
    const item_id = await shareGoal(ada, ben)
    const id = randomUUID()
    const step = { id, item_id, title: 'First', done: 0, order_index: 0, created_at: null, phase_id: null }
    const push = (who: Visitor, row: object) => who.cloud.sharedPush('goal_steps', [{ ...step, ...row }])
    const stored = async () => (await ada.cloud.sharedPull({}, 500, item_id)).goal_steps

    const [first, second, third, fourth] = [later(1), later(2), later(3), later(4)]
    expect(await push(ada, { updated_at: second, assignee_id: eve.userId })).toBe(1)
    expect(await push(ben, { title: 'Older', updated_at: first })).toBe(0)
    expect(await push(ben, { title: 'Equal', updated_at: second })).toBe(0)
    expect(await push(eve, { title: 'Foreign', updated_at: fourth })).toBe(0)
    expect(await stored()).toMatchObject([{ title: 'First', assignee_id: null, updated_by: ada.userId }])
    // Otherwise whoever sent it would go on seeing somebody else in charge than the others do.
    expect(String((await stored())?.[0]?.['updated_at']) > second).toBe(true)
    expect(await ben.cloud.sharedDelete('goal_steps', [id], first)).toBe(0)
    expect(await eve.cloud.sharedDelete('goal_steps', [id], fourth)).toBe(0)
    expect(await ben.cloud.sharedDelete('goal_steps', [id], third)).toBe(1)
    expect((await stored())?.[0]?.['deleted_at']).toBeTruthy()
    expect(await push(ben, { done: 1, done_by: eve.userId, updated_at: fourth })).toBe(1)
    expect(await stored()).toMatchObject([{ done: 1, done_by: ben.userId, deleted_at: null }])

    const line = { id: randomUUID(), item_id, type: 'note', payload: { text: 'Hi' }, created_at: null }
    const write = (who: Visitor) => who.cloud.sharedPush('goal_activity', [{ ...line, actor_id: eve.userId }])
    expect([await write(ben), await write(ada)]).toEqual([1, 0])
    expect((await ada.cloud.sharedPull()).goal_activity).toMatchObject([{ actor_id: ben.userId }])
  })

  test('a new name reaches those who have read the old one', async () => {
    const [ada, ben] = [await withCard('Ada'), await withCard('Ben')]
    await shareGoal(ada, ben)
    const cursors = { members: (await ben.cloud.sharedPull()).members!.at(-1)!.synced_at }
    await ada.cloud.saveMe({ display_name: 'Ada Lovelace' })
    expect((await ben.cloud.sharedPull(cursors)).members).toMatchObject([{ card: { name: 'Ada Lovelace' } }])
  })

  test('an owner who leaves hands the goal on, a removed member hears of it, the last one ends it', async () => {
    const [ada, ben, chen] = [await withCard('Ada'), await withCard('Ben'), await withCard('Chen')]
    const id = await shareGoal(ada, ben, chen)
    expect(await ada.cloud.sharedRemoveMember(id, chen.userId)).toBe(true)
    expect(statusOf(await chen.cloud.sharedPull(), chen.userId)).toBe('removed')
    expect(await chen.cloud.sharedPull({}, 500, id)).toEqual({})
    expect(await ada.cloud.sharedLeave(id)).toBe(true)
    expect(await ada.cloud.sharedLeave(id)).toBe(false)
    expect((await ben.cloud.sharedPull()).items).toMatchObject([{ owner_id: ben.userId, deleted_at: null }])
    expect(await ben.cloud.sharedLeave(id)).toBe(true)
    await expect(ada.cloud.sharedInvite(id, chen.userId)).rejects.toEqual(refused('not_allowed'))
  })

  test('a pull goes on from its cursors, and a whole item comes with its newest rows', async () => {
    const ada = await withCard('Ada')
    const item_id = await shareGoal(ada)
    const titles = ['a', 'b', 'c', 'd']
    for (const title of titles)
      await ada.cloud.sharedPush('goal_phases', [{ id: randomUUID(), item_id, title, updated_at: later(0) }])
    const read = ({ goal_phases = [] }: SharedPage) => goal_phases.map(({ title }) => title)
    const page = await ada.cloud.sharedPull({}, 3)
    expect(read(page)).toEqual(['a', 'b', 'c'])
    const cursor = page.goal_phases!.at(-1)!.synced_at
    expect(read(await ada.cloud.sharedPull({ goal_phases: cursor }, 3))).toEqual(['d'])
    expect(read(await ada.cloud.sharedPull({}, 3, item_id))).toEqual(['b', 'c', 'd'])
  })

  test('a page never ends between rows of one stamp', async () => {
    const ada = await withCard('Ada')
    const item_id = await shareGoal(ada)
    const newIds = () => Array.from({ length: 3 }, () => randomUUID())
    const [written, deleted, last] = [newIds(), newIds(), newIds()]
    const push = (ids: readonly string[]) =>
      ada.cloud.sharedPush(
        'goal_steps',
        ids.map((id) => ({ id, item_id, updated_at: later(0) })),
      )
    await push([...written, ...deleted])
    await ada.cloud.sharedDelete('goal_steps', deleted, later(1))
    await push(last)

    let cursor = ''
    for (const ids of [written, deleted, last]) {
      const { goal_steps: page = [] } = await ada.cloud.sharedPull({ goal_steps: cursor }, 2)
      expect(page.map(({ id }) => id).sort()).toEqual(ids.toSorted())
      cursor = page.at(-1)!.synced_at
    }
    const tooMany = Array.from({ length: 201 }, () => randomUUID())
    await expect(ada.cloud.sharedDelete('goal_steps', tooMany, later(1))).rejects.toEqual(
      refused('not_allowed'),
    )
  })

  test('a step stamped with the last moment there is can be changed and deleted', async () => {
    const [ada, ben] = [await withCard('Ada'), await withCard('Ben')]
    const step = { id: randomUUID(), item_id: await shareGoal(ada, ben) }
    const push = (who: Visitor, updated_at: string) =>
      who.cloud.sharedPush('goal_steps', [{ ...step, updated_at }])
    /** As a PC stamps the change of a row that lies ahead of its clock. */
    const justAfterStored = async () => {
      const stored = String((await ada.cloud.sharedPull()).goal_steps?.[0]?.['updated_at'])
      return new Date(Date.parse(stored) + 1).toISOString()
    }
    expect(await push(ben, '9999-12-31T23:59:59.999Z')).toBe(1)
    // The bound moves with the backend's clock, which may not have reached its next millisecond.
    await expect.poll(async () => push(ada, await justAfterStored())).toBe(1)
    await expect
      .poll(async () => ada.cloud.sharedDelete('goal_steps', [step.id], await justAfterStored()))
      .toBe(1)
  })

  test('a logbook line arrives without a payload that is too deep to be read', async () => {
    const ada = await withCard('Ada')
    const item_id = await shareGoal(ada)
    const nested = (depth: number): object => (depth === 0 ? {} : { inner: nested(depth - 1) })
    for (const payload of [nested(19), nested(20)])
      await ada.cloud.sharedPush('goal_activity', [{ id: randomUUID(), item_id, type: 'note', payload }])
    const { goal_activity: lines = [] } = await ada.cloud.sharedPull()
    expect(lines.map(({ payload }) => payload)).toEqual([nested(19), {}])
  })
}
