import type { Unsubscribe } from '@bridge/appBridge.ts'
import type { SocialAnswers, SocialChange } from '@bridge/grove.ts'
import type { GroveStatus, ServiceFailure, ServiceResult } from '@bridge/status.ts'
import { getBridge } from './bridge.ts'

export const groveStatusDefault: GroveStatus = {
  state: 'off',
  me: null,
  counts: { requests: 0, invites: 0, leaves: 0 },
  pendingShared: 0,
  queued: 0,
  lastRefreshedAt: null,
  error: null,
}

const unavailable: ServiceFailure = {
  ok: false,
  error: { code: 'unavailable', message: 'Grove works in the desktop app.' },
}

async function askStatus(
  operation: 'status' | 'refresh' | 'setEnabled',
  payload?: boolean,
): Promise<GroveStatus> {
  try {
    return (
      ((await getBridge()?.social?.[operation]?.(payload)) as GroveStatus | undefined) ?? groveStatusDefault
    )
  } catch {
    return groveStatusDefault
  }
}

async function ask<Name extends keyof SocialAnswers>(
  operation: Name,
  payload?: unknown,
): Promise<ServiceResult<SocialAnswers[Name]>> {
  try {
    const answer = await getBridge()?.social?.[operation]?.(payload)
    return (answer as ServiceResult<SocialAnswers[Name]> | undefined) ?? unavailable
  } catch {
    return unavailable
  }
}

type Fields = Readonly<Record<string, unknown>>

/** The page's client of Grove. It never rejects. */
export const socialApi = {
  status: () => askStatus('status'),
  refresh: () => askStatus('refresh'),
  setEnabled: (wanted: boolean) => askStatus('setEnabled', Boolean(wanted)),
  getMe: () => ask('getMe'),
  saveMe: (card: Fields) => ask('saveMe', card),
  startGrove: (card: Fields) => ask('startGrove', card),
  rotateCode: () => ask('rotateCode'),
  findByCode: (code: string) => ask('findByCode', { code }),
  growWith: (userId: string) => ask('growWith', { userId }),
  stopGrowingWith: (userId: string) => ask('stopGrowingWith', { userId }),
  respond: (userId: string, accept: boolean) => ask('respond', { userId, accept }),
  removeFollower: (userId: string) => ask('removeFollower', { userId }),
  block: (userId: string) => ask('block', { userId }),
  unblock: (userId: string) => ask('unblock', { userId }),
  grove: (options?: Fields) => ask('grove', options),
  person: (userId: string) => ask('person', { userId }),
  inbox: () => ask('inbox'),
  markSeen: (seen: Fields) => ask('markSeen', seen),
  sendLeaf: (leaf: Fields) => ask('sendLeaf', leaf),
  publishSnapshot: (data: Fields) => ask('publishSnapshot', { data }),
  shareGoal: (goalId: string) => ask('shareGoal', { goalId }),
  shareHabit: (habitId: string) => ask('shareHabit', { habitId }),
  invite: (itemId: string, userIds: readonly string[]) => ask('invite', { itemId, userIds }),
  respondInvite: (itemId: string, accept: boolean, habitId?: string) =>
    ask('respondInvite', { itemId, accept, habitId }),
  leave: (itemId: string, keepCopy: boolean) => ask('leave', { itemId, keepCopy }),
  removeMember: (itemId: string, userId: string) => ask('removeMember', { itemId, userId }),
  endShare: (itemId: string, keepCopy: boolean) => ask('endShare', { itemId, keepCopy }),
  members: (itemId: string) => ask('members', { itemId }),
  checkins: (itemId: string) => ask('checkins', { itemId }),
  endedChoice: (itemId: string, keep: boolean) => ask('endedChoice', { itemId, keep }),
  sharedGoals: () => ask('sharedGoals'),
  forgetMe: () => ask('forgetMe'),
  pause: () => ask('pause'),
}

export const hasGrove = (): boolean => typeof getBridge()?.social?.status === 'function'

const notListening: Unsubscribe = () => {}

export const onSocialStatus = (listener: (status: GroveStatus) => void): Unsubscribe =>
  getBridge()?.social?.onStatus?.(listener) ?? notListening
export const onSocialChanged = (listener: (change: SocialChange) => void): Unsubscribe =>
  getBridge()?.social?.onChanged?.(listener) ?? notListening
export const onSocialApplied = (listener: (tables: readonly string[]) => void): Unsubscribe =>
  getBridge()?.social?.onApplied?.(listener) ?? notListening
