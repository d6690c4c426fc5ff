import { randomUUID } from 'node:crypto'
import { expect } from 'vitest'
import type { GroveCloud, SharedPage } from '../GroveCloud.ts'

/** One signed-in person with a cloud of their own. */
export type Visitor = { readonly userId: string; readonly cloud: GroveCloud }

export const refused = (code: string) => expect.objectContaining({ name: 'SocialError', code })
const HOUR = 3_600_000
/** A positive number gives a time after everything that a test has written. */
export const later = (hours: number): string => new Date(Date.now() + hours * HOUR).toISOString()

export const statusOf = (page: SharedPage, userId: string) =>
  page.members?.find(({ user_id }) => user_id === userId)?.status

/** What brings people together. `enter` signs in somebody whom nobody knows yet. */
export function createVisitors(enter: () => Promise<Visitor>) {
  const withCard = async (name: string): Promise<Visitor & { readonly code: string }> => {
    const visitor = await enter()
    const { code = '' } = await visitor.cloud.ensureMe(name, 'mascot:fox')
    return { ...visitor, code }
  }

  async function befriend(one: Visitor, other: Visitor): Promise<void> {
    for (const [from, to] of [
      [one, other],
      [other, one],
    ] as const) {
      await from.cloud.requestFollow(to.userId)
      await to.cloud.respondFollow(from.userId, true)
    }
  }

  async function shareGoal(owner: Visitor, ...members: readonly Visitor[]): Promise<string> {
    const id = randomUUID()
    await owner.cloud.sharedCreate(id, 'goal', 'Read', { why: 'Evenings' })
    for (const member of members) {
      await befriend(owner, member)
      await owner.cloud.sharedInvite(id, member.userId)
      await member.cloud.sharedRespond(id, true)
    }
    return id
  }

  return { enter, withCard, befriend, shareGoal }
}

export type Visitors = ReturnType<typeof createVisitors>
