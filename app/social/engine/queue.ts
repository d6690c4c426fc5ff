import { LIMITS } from '../rules/limits.ts'
import { isTransient, mapSocialError, SocialError } from '../rules/socialError.ts'
import type { Ground } from './ground.ts'

type Leaf = { readonly to: string; readonly kind: string; readonly targetId: string; readonly word: string }

const ROWS_A_FLUSH = 100

/** Sends what was done offline. Refused work is dropped; what the network held back waits. */
export async function flushQueue({ db, cloud, isStill }: Ground, userId: string): Promise<number> {
  const { grove } = db
  let sent = 0
  for (const { id, action, payload, tries } of grove.socialQueueList(ROWS_A_FLUSH)) {
    const isWork = typeof payload === 'object' && payload !== null
    if (!isWork || (action !== 'leaf' && action !== 'seen')) {
      grove.socialQueueDone(id)
      continue
    }
    try {
      if (action === 'leaf') {
        const { to, kind, targetId, word } = payload as Leaf
        await cloud.sendLeaf(to, kind, targetId, word)
      } else await cloud.markSeen((payload as { ids?: string[] }).ids ?? [])
    } catch (thrown) {
      const error = mapSocialError(thrown)
      if (!isStill(userId)) throw new SocialError('not_signed_in')
      if (!isTransient(error)) {
        grove.socialQueueDone(id)
        continue
      }
      grove.socialQueueFail(id, error.code)
      if (tries + 1 >= LIMITS.queueTries && error.code !== 'offline') {
        grove.socialQueueDone(id)
        continue
      }
      if (['offline', 'auth', 'unavailable'].includes(error.code)) throw error
      return sent
    }
    if (!isStill(userId)) throw new SocialError('not_signed_in')
    grove.socialQueueDone(id)
    sent += 1
  }
  return sent
}
