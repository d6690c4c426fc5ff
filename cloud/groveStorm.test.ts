import { beforeAll, test } from 'vitest'
import { friends, friendsAt } from '../app/social/engine/testFriends.ts'
import { createHostedCloud } from '../app/social/hostedCloud.ts'
import { newAccount, theCloud } from '../tests/cloud.ts'
import { playStorm, stormSeeds } from './groveStorm.ts'

beforeAll(theCloud, 120_000)

test.each(stormSeeds())(
  'storm %i: three friends see the same goal, and who has left sees none',
  async (seed) => playStorm(seed, await friends('Ada', 'Ben', 'Chen')),
)

test('three friends in the real cloud see the same goal, and who has left sees none', async () => {
  const people = await friendsAt(
    async () => {
      const { client, userId } = await newAccount()
      return { userId, cloudFor: (getUserId) => createHostedCloud(() => client, getUserId) }
    },
    'Ada',
    'Ben',
    'Chen',
  )
  await playStorm(Number(process.env.PELLMORA_SEEDS?.split('-')[0] ?? 7), people)
}, 120_000)
