import type { DatabaseManager } from '../../database/DatabaseManager.ts'
import type { GroveCloud } from '../GroveCloud.ts'
import { SocialError } from '../rules/socialError.ts'

/** Two people may use one PC. It is tried again later, like a request that did not reach the backend. */
export class NotMyRows extends SocialError {
  constructor() {
    super('unavailable', 'First choose what becomes of the other data on this PC.')
  }
}

type Carries<Args extends readonly unknown[]> = boolean | ((...args: Args) => boolean)

/**
 * Whether an operation carries something that was made from this PC's rows or profile. Whoever adds an operation says it
 * here.
 */
const carriesRows: { readonly [Name in keyof GroveCloud]: Carries<Parameters<GroveCloud[Name]>> } = {
  ensureMe: true,
  saveMe: (patch) => 'display_name' in patch || 'avatar' in patch,
  // An empty one takes back what friends have seen.
  publishSnapshot: (data) => Object.keys(data as object).length > 0,
  sharedCreate: true,
  sharedPush: true,
  sharedDelete: true,

  getMe: false,
  rotateCode: false,
  findByCode: false,
  requestFollow: false,
  respondFollow: false,
  stopFollowing: false,
  removeFollower: false,
  block: false,
  unblock: false,
  sendLeaf: false,
  grove: false,
  person: false,
  inbox: false,
  markSeen: false,
  forgetMe: false,
  sharedInvite: false,
  sharedRespond: false,
  sharedLeave: false,
  sharedRemoveMember: false,
  sharedEnd: false,
  sharedPull: false,
}

/**
 * The backend as long as this PC may still hold another account's rows. Until the person has said what becomes of them,
 * nothing made from them leaves under the person's name.
 */
export function onlyMyRows(
  cloud: GroveCloud,
  db: DatabaseManager,
  getUser: () => { readonly userId: string } | null,
): GroveCloud {
  type Given = readonly unknown[]
  const guarded = Object.entries(carriesRows).map(([name, carries]) => [
    name,
    async (...args: Given) => {
      const holds =
        typeof carries === 'function' ? (carries as (...given: Given) => boolean)(...args) : carries
      if (holds && !ownsRows(db, getUser()?.userId)) throw new NotMyRows()
      return (cloud[name as keyof GroveCloud] as (...given: Given) => Promise<unknown>)(...args)
    },
  ])
  return Object.fromEntries(guarded) as GroveCloud
}

/** Rows that no account has synced yet belong to whoever signs in first. */
export const ownsRows = (db: DatabaseManager, userId: string | undefined): boolean =>
  [null, '', userId].includes(db.getSyncState('user_id'))

/** In a cycle, what may not be sent yet waits, and everything else goes on. */
export const unlessHeld = (sending: Promise<boolean>): Promise<boolean> =>
  sending.catch((error: unknown) => {
    if (error instanceof NotMyRows) return false
    throw error
  })
