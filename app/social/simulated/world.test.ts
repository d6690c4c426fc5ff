import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { testGroveContract, type Visitor } from '../groveContract.ts'
import { createFakeWorld } from './createFakeWorld.ts'

let current = ''
const world = createFakeWorld(() => current)

async function enter(): Promise<Visitor> {
  const userId = randomUUID()
  current = userId
  return { userId, cloud: world.cloudFor(() => userId) }
}

testGroveContract(enter)

test('the people of the world act on me, and the network goes and comes', async () => {
  const me = await enter()
  world.control({ reset: true })
  expect(world.isValidSeedCodes()).toBe(true)
  expect(world.control({ actAs: 'ben', do: 'follow' })).toMatchObject({ ok: false })
  await me.cloud.ensureMe('Ada', null)
  expect(world.control({ actAs: 'ben', do: 'follow' })).toEqual({ ok: true, offline: false })
  await me.cloud.respondFollow('fake-ben', true)
  expect(world.control({ actAs: 'ben', do: 'goalInvite' })).toEqual({ ok: false, error: 'not_allowed' })
  await me.cloud.requestFollow('fake-ben')
  world.control({ actAs: 'ben', do: 'accept' })

  const args = { itemId: 'shared-goal', steps: [{ id: 's1', title: 'Begin' }] }
  expect(world.control({ actAs: 'ben', do: 'goalInvite', args })).toEqual({ ok: true, itemId: 'shared-goal' })
  await me.cloud.sharedRespond('shared-goal', true)
  world.control({ actAs: 'ben', do: 'tickStep', args: { itemId: 'shared-goal', stepId: 's1' } })
  expect((await me.cloud.sharedPull()).goal_steps).toMatchObject([{ id: 's1', done: 1, done_by: 'fake-ben' }])
  const wrong = { itemId: 'shared-goal', stepId: 'none' }
  expect(world.control({ actAs: 'ben', do: 'tickStep', args: wrong })).toEqual({
    ok: false,
    error: 'no such step',
  })

  world.control({ offline: true, clearCalls: true })
  await expect(me.cloud.getMe()).rejects.toMatchObject({ code: 'offline' })
  expect(world.control({ calls: true })).toMatchObject({ calls: [{ name: 'getMe' }] })
  expect(world.control({ reset: true })).toEqual({ ok: true, offline: false })
})
