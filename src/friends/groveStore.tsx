/*
 * Defines what the screens can read of Grove and do in it, and hands it to them through one React
 * context. A component calls `useGrove` and gets state and actions in a single value, which a
 * provider higher in the tree supplies. Where no provider stands, the value is `noGrove`: nothing
 * available, empty lists, and actions that resolve without doing anything. Components can
 * therefore call any action without first checking for a provider.
 */
import { createContext, useContext } from 'react'
import type { LeafKind, LeafWord } from '@bridge/groveRules.ts'
import type { GroveLists, GrovePerson, InboxItem } from '@bridge/grove.ts'
import type { GroveCard, GroveStatus, ServiceError } from '@bridge/status.ts'
import { groveStatusDefault } from '@/platform/index.ts'

export type { GroveLists, InboxItem } from '@bridge/grove.ts'

/**
 * A failure comes back as `ok: false`, not as a rejected promise, so a caller has to look at `ok`;
 * a `catch` would not see it.
 */
export type Answer = { readonly ok: boolean; readonly cancelled?: true; readonly error?: ServiceError }
export type InvitedItem = Extract<InboxItem, { kind: 'invite' }>
type Person = Pick<GrovePerson, 'userId' | 'name'>

/**
 * `loaded` tells lists that have not arrived from lists that are truly empty: both have no
 * entries, but `emptyGroveLists` has `loaded: false`.
 */
export type HeldLists = GroveLists & { readonly cachedAt: string | null; readonly loaded: boolean }
export const emptyGroveLists: HeldLists = {
  following: [],
  followers: [],
  requests: [],
  blocked: [],
  cachedAt: null,
  loaded: false,
}

export type LeafAnswer = Answer & { readonly state?: 'sent' | 'queued' | 'already' }

/** What a person does in Grove. Nothing here throws: what fails has been told, or stands in the answer. */
export type GroveActions = {
  /** Without a picture the card takes the profile's. */
  startGrove(displayName: string, avatar?: string | null): Promise<Answer>
  saveMe(change: Partial<GroveCard>): Promise<Answer>
  rotateCode(): Promise<Answer>
  refresh(): Promise<GroveStatus>
  copyCode(): Promise<boolean>
  rotateWithConfirm(): Promise<boolean>
  pauseGrove(): Promise<void>
  deleteWithConfirm(): Promise<Answer & { readonly paused?: true }>
  dismissInbox(item: InboxItem): Promise<Answer>
  reloadLists(options?: { readonly fresh?: boolean }): Promise<Answer>
  growWith(person: Person): Promise<Answer & { readonly status?: 'accepted' | 'pending' }>
  respondTo(person: Person, accept: boolean): Promise<Answer>
  stopGrowingWith(person: Person): Promise<Answer>
  removeFollower(person: Person): Promise<Answer>
  blockPerson(person: Person): Promise<Answer>
  unblockPerson(person: Person): Promise<Answer>
  sendLeaf(
    person: Person,
    word: LeafWord,
    about?: { readonly kind?: LeafKind; readonly targetId?: string },
  ): Promise<LeafAnswer>
  declineInvite(invite: InvitedItem): Promise<Answer>
  acceptGoalInvite(invite: InvitedItem): Promise<Answer>
}

export type GroveValue = GroveActions & {
  /** False while there is no Grove to reach; screens then show nothing of it. */
  readonly available: boolean
  readonly enabled: boolean
  readonly signedIn: boolean
  readonly status: GroveStatus
  /** Null until Grove is set up. */
  readonly me: GroveCard | null
  readonly busy: boolean
  /** Whether the status has been heard at all. */
  readonly loaded: boolean
  readonly lists: HeldLists
  /** Newest first. */
  readonly inbox: readonly InboxItem[]
  readonly inboxLoaded: boolean
}

/**
 * Resolves instead of rejecting, which keeps the promise that no action throws. It takes no
 * parameters and still fits actions that have some, since TypeScript lets a function ignore its
 * arguments.
 */
const refuse = async (): Promise<Answer> => ({ ok: false })

export const noGrove: GroveValue = {
  available: false,
  enabled: false,
  signedIn: false,
  status: groveStatusDefault,
  me: null,
  busy: false,
  loaded: false,
  lists: emptyGroveLists,
  inbox: [],
  inboxLoaded: false,
  startGrove: refuse,
  saveMe: refuse,
  rotateCode: refuse,
  // These four promise something other than an `Answer`, so `refuse` would not fit their types.
  refresh: async () => groveStatusDefault,
  copyCode: async () => false,
  rotateWithConfirm: async () => false,
  pauseGrove: async () => {},
  deleteWithConfirm: refuse,
  dismissInbox: refuse,
  reloadLists: refuse,
  growWith: refuse,
  respondTo: refuse,
  stopGrowingWith: refuse,
  removeFollower: refuse,
  blockPerson: refuse,
  unblockPerson: refuse,
  sendLeaf: refuse,
  declineInvite: refuse,
  acceptGoalInvite: refuse,
}

/**
 * With `noGrove` as the default, `useGrove` never returns null, and a component can be rendered
 * alone in a test.
 */
export const GroveContext = createContext<GroveValue>(noGrove)
export const useGrove = (): GroveValue => useContext(GroveContext)
