import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { claimedPicture } from '../../../tests/pictures.ts'
import { later, refused, statusOf, type Visitors } from './visitors.ts'

/** Cards, friends, blocks and leaves. */
export function testPeople({ enter, withCard, befriend, shareGoal }: Visitors): void {
  test('a card is made once, changed, and found by its code until that changes', async () => {
    const ada = await enter()
    expect(await ada.cloud.getMe()).toBeNull()
    await expect(ada.cloud.requestFollow(randomUUID())).rejects.toEqual(refused('needs_profile'))
    const { code } = await ada.cloud.ensureMe('  ', null)
    expect(await ada.cloud.ensureMe('Another', 'mascot:owl')).toEqual({ code })
    expect(await ada.cloud.getMe()).toMatchObject({ code, profile: { display_name: 'Friend', avatar: null } })
    expect(await ada.cloud.saveMe({ display_name: 'Ada', about: 'Hi' })).toMatchObject({
      display_name: 'Ada',
    })

    const ben = await withCard('Ben')
    expect(await ben.cloud.findByCode(code!)).toMatchObject({
      userId: ada.userId,
      name: 'Ada',
      relation: 'none',
    })
    expect(await ada.cloud.findByCode(code!)).toBeNull()
    const changed = await ada.cloud.rotateCode()
    expect(await ben.cloud.findByCode(code!)).toBeNull()
    await ada.cloud.saveMe({ findable: false })
    expect(await ben.cloud.findByCode(changed.code!)).toBeNull()
    expect(await ben.cloud.findByCode('no code')).toBeNull()
  })

  test('a face is no larger than a face, whatever few letters claim', async () => {
    const png = `data:image/webp;base64,${Buffer.from('\x89PNG\r\n\x1a\n'.padEnd(40), 'latin1').toString('base64')}`
    const faces = (['VP8 ', 'VP8L', 'VP8X'] as const).map((kind) => claimedPicture(kind, 512, 512))
    const bombs = (['VP8 ', 'VP8L', 'VP8X'] as const).flatMap((kind) => [
      claimedPicture(kind, 16_383, 1),
      claimedPicture(kind, 1, 513),
    ])
    const ada = await withCard('Ada')
    for (const avatar of faces) expect(await ada.cloud.saveMe({ avatar })).toMatchObject({ avatar })
    for (const avatar of [...bombs, png, 'data:image/webp;base64,UklGRg==']) {
      await expect(ada.cloud.saveMe({ avatar }), avatar).rejects.toEqual(refused('unknown'))
      await expect((await enter()).cloud.ensureMe('Eve', avatar), avatar).rejects.toEqual(refused('unknown'))
    }
  })

  test('a follow waits for its answer, and only then shows the week', async () => {
    const [ada, ben] = [await withCard('Ada'), await withCard('Ben')]
    const before = later(-1)
    await ada.cloud.publishSnapshot({ level: 7 })
    expect(await ada.cloud.person(ada.userId)).toMatchObject({ snapshot: { level: 7 } })
    expect(await ben.cloud.person(ada.userId)).toBeNull()
    expect(await ben.cloud.requestFollow(ada.userId)).toBe('pending')
    expect(await ben.cloud.person(ada.userId)).toMatchObject({
      iFollow: 'pending',
      snapshot: null,
      snapshotAt: null,
    })
    expect((await ada.cloud.inbox(null)).requests).toMatchObject([{ userId: ben.userId, name: 'Ben' }])
    expect(await ada.cloud.respondFollow(ben.userId, true)).toBe(true)
    expect(await ada.cloud.respondFollow(ben.userId, true)).toBe(false)
    expect(await ben.cloud.grove()).toMatchObject({
      following: [{ userId: ada.userId, status: 'accepted', snapshot: { level: 7 } }],
      followers: [],
    })
    const [followed] = (await ben.cloud.grove()).following
    expect(followed!.snapshotAt! > before).toBe(true)
    expect(await ben.cloud.person(ada.userId)).toMatchObject({ snapshotAt: followed!.snapshotAt })
    const { accepted, now } = await ben.cloud.inbox(null)
    expect(accepted).toMatchObject([{ userId: ada.userId }])
    expect(accepted![0]!.at! <= now!).toBe(true)
    expect((await ben.cloud.inbox(later(1))).accepted).toEqual([])

    await ada.cloud.saveMe({ approve_followers: false })
    const chen = await withCard('Chen')
    expect(await chen.cloud.requestFollow(ada.userId)).toBe('accepted')
    await ada.cloud.removeFollower(chen.userId)
    expect(await chen.cloud.person(ada.userId)).toBeNull()
    await expect(ada.cloud.requestFollow(ada.userId)).rejects.toEqual(refused('not_allowed'))
    await expect(ada.cloud.requestFollow(randomUUID())).rejects.toEqual(refused('not_found'))
  })

  test('a block ends everything between two people and shows itself to neither', async () => {
    const [ada, ben] = [await withCard('Ada'), await withCard('Ben')]
    await befriend(ada, ben)
    await ben.cloud.sendLeaf(ada.userId, 'profile', 'me', 'nice')
    const habit = randomUUID()
    await ben.cloud.sharedCreate(habit, 'habit', 'Run')
    await ben.cloud.sharedInvite(habit, ada.userId)
    await shareGoal(ada, ben)
    expect(await ada.cloud.inbox(null)).toMatchObject({ invites: [{ itemId: habit }], joined: [{}] })
    expect(await ada.cloud.block(ben.userId)).toBe(true)
    expect(await ada.cloud.block(ada.userId)).toBe(false)

    expect(await ben.cloud.findByCode(ada.code)).toBeNull()
    expect(await ben.cloud.requestFollow(ada.userId)).toBe('pending')
    expect(await ben.cloud.person(ada.userId)).toBeNull()
    const stranger = await withCard('Chen')
    for (const { userId } of [ada, stranger])
      await expect(ben.cloud.sendLeaf(userId, 'profile', 'me', 'nice')).rejects.toEqual(
        refused('not_allowed'),
      )
    expect(await ada.cloud.sendLeaf(ben.userId, 'profile', 'me', 'nice')).toBe(false)
    expect(await ben.cloud.grove()).toEqual({ following: [], followers: [], requests: [], blocked: [] })
    expect(await ada.cloud.inbox(null)).toMatchObject({ requests: [], leaves: [], invites: [], joined: [] })
    expect(await ada.cloud.grove()).toMatchObject({ blocked: [{ userId: ben.userId }] })

    await ada.cloud.unblock(ben.userId)
    expect(await ben.cloud.findByCode(ada.code)).toMatchObject({ relation: 'none' })
  })

  test('who is blocked loses an invitation, and sees a name and a face in what the two still share', async () => {
    const [ada, ben, chen] = [await withCard('Ada'), await withCard('Ben'), await withCard('Chen')]
    const goal = await shareGoal(ada, ben)
    const [hers, inherited] = [await shareGoal(ada), await shareGoal(chen, ada)]
    await befriend(chen, ben)
    await ada.cloud.sharedInvite(hers, ben.userId)
    await chen.cloud.sharedInvite(inherited, ben.userId)
    await chen.cloud.sharedLeave(inherited)
    await ada.cloud.saveMe({ about: 'Moving to the coast' })
    const cardOfAda = async () =>
      (await ben.cloud.sharedPull({}, 500, goal)).members?.find(({ user_id }) => user_id === ada.userId)?.card
    const seen = async () => (await ben.cloud.sharedPull()).items?.map(({ id }) => id)
    expect(await cardOfAda()).toMatchObject({ about: 'Moving to the coast' })
    expect(await seen()).toEqual([goal, hers, inherited])

    await ada.cloud.block(ben.userId)
    expect(await seen()).toEqual([goal])
    expect((await ben.cloud.inbox(null)).invites).toEqual([])
    for (const id of [hers, inherited]) expect(await ben.cloud.sharedRespond(id, true)).toBe(false)
    const bare = { userId: ada.userId, name: 'Ada', avatar: 'mascot:fox', about: null }
    expect(await cardOfAda()).toEqual(bare)
    // What she changes from now on is not for him, also when he blocks her back.
    await ada.cloud.saveMe({ display_name: 'Ada of the coast', avatar: 'mascot:owl' })
    expect(await cardOfAda()).toEqual(bare)
    await ben.cloud.block(ada.userId)
    expect((await ben.cloud.grove()).blocked).toEqual([bare])
  })

  test('a leaf arrives once, from a friend, where leaves are welcome', async () => {
    const [ada, ben] = [await withCard('Ada'), await withCard('Ben')]
    const send = (targetId: string, word = 'proud') => ben.cloud.sendLeaf(ada.userId, 'goal', targetId, word)
    await expect(send('g')).rejects.toEqual(refused('not_allowed'))
    await befriend(ada, ben)
    expect([await send('g'), await send('g'), await send('h')]).toEqual([true, false, true])
    await expect(send('g', 'rude')).rejects.toEqual(refused('not_allowed'))
    const { leaves = [] } = await ada.cloud.inbox(null)
    expect(leaves).toMatchObject([
      { from: { userId: ben.userId }, targetId: 'g', word: 'proud' },
      { targetId: 'h' },
    ])
    await ben.cloud.markSeen([leaves[0]!.id])
    await ada.cloud.markSeen([leaves[1]!.id])
    expect((await ada.cloud.inbox(null)).leaves).toMatchObject([{ id: leaves[0]!.id }])
    await ada.cloud.saveMe({ leaves_from: 'off' })
    expect(await send('i')).toBe(false)
  })

  test('too much at once is refused', async () => {
    const ada = await withCard('Ada')
    for (let time = 0; time < 5; time++) await ada.cloud.rotateCode()
    await expect(ada.cloud.rotateCode()).rejects.toEqual(refused('rate_limited'))
    for (let time = 0; time < 20; time++) await ada.cloud.findByCode('00000000')
    await expect(ada.cloud.findByCode('00000000')).rejects.toEqual(refused('rate_limited'))
    expect(await ada.cloud.findByCode('0')).toBeNull()
  })

  test('whoever deletes their data leaves no trace with their friends', async () => {
    const [ada, ben] = [await withCard('Ada'), await withCard('Ben')]
    const id = await shareGoal(ada, ben)
    await ben.cloud.block(ada.userId)
    await ben.cloud.unblock(ada.userId)
    await befriend(ada, ben)
    await ada.cloud.sendLeaf(ben.userId, 'goal', id, 'nice')
    expect(await ada.cloud.forgetMe()).toBe(true)
    expect(await ada.cloud.getMe()).toBeNull()
    expect(await ben.cloud.grove()).toMatchObject({ following: [], followers: [] })
    expect((await ben.cloud.inbox(null)).leaves).toEqual([])
    expect(statusOf(await ben.cloud.sharedPull(), ada.userId)).toBe('left')
    expect((await ben.cloud.sharedPull()).items).toMatchObject([{ id, owner_id: ben.userId }])
  })
}
