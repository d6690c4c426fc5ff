import { createHostedCloud } from '../app/social/hostedCloud.ts'
import { testGroveContract } from '../app/social/groveContract.ts'
import { beforeAll } from 'vitest'
import { newAccount, theCloud } from '../tests/cloud.ts'

// Its start counts for no test.
beforeAll(theCloud, 120_000)

testGroveContract(async () => {
  const { client, userId } = await newAccount()
  const cloud = createHostedCloud(
    () => client,
    () => userId,
  )
  return { userId, cloud }
})
