import { createContext, useContext, type ReactNode } from 'react'
import type { GrovePerson, InboxItem, SharedMember } from '@bridge/grove.ts'
import type { GroveCard, GroveStatus } from '@bridge/status.ts'
import { groveStatusDefault } from '@/platform/index.ts'

export type { InboxItem } from '@bridge/grove.ts'

type Answer = { readonly ok: boolean }
type InvitedItem = Extract<InboxItem, { kind: 'invite' }>

export type GroveValue = {
  /** False while there is no Grove to reach; screens then show nothing of it. */
  readonly available: boolean
  readonly enabled: boolean
  readonly signedIn: boolean
  readonly status: GroveStatus
  /** Null until Grove is set up. */
  readonly me: GroveCard | null
  readonly busy: boolean
  /** Newest first. */
  readonly inbox: readonly InboxItem[]
  readonly inboxLoaded: boolean
  readonly lists: { readonly blocked: readonly GrovePerson[] }
  saveMe(change: Partial<GroveCard>): Promise<Answer>
  rotateWithConfirm(): Promise<Answer>
  deleteWithConfirm(): Promise<Answer>
  unblockPerson(person: GrovePerson): Promise<Answer>
  respondTo(person: Pick<GrovePerson, 'userId' | 'name'>, accept: boolean): Promise<Answer>
  declineInvite(invite: InvitedItem): Promise<Answer>
  acceptGoalInvite(invite: InvitedItem): Promise<Answer>
  dismissInbox(item: InboxItem): Promise<Answer>
}

const refuse = async (): Promise<Answer> => ({ ok: false })

const noGrove: GroveValue = {
  available: false,
  enabled: false,
  signedIn: false,
  status: groveStatusDefault,
  me: null,
  busy: false,
  inbox: [],
  inboxLoaded: false,
  lists: { blocked: [] },
  saveMe: refuse,
  rotateWithConfirm: refuse,
  deleteWithConfirm: refuse,
  unblockPerson: refuse,
  respondTo: refuse,
  declineInvite: refuse,
  acceptGoalInvite: refuse,
  dismissInbox: refuse,
}

export const GroveContext = createContext<GroveValue>(noGrove)
export const useGrove = (): GroveValue => useContext(GroveContext)

/** Grove needs an account, and there is none yet. */
export function GroveProvider({ children }: { readonly children: ReactNode }) {
  return <GroveContext value={noGrove}>{children}</GroveContext>
}

export type InviteSheetProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly goal?: { readonly id: string; readonly title: string; readonly shared_id: string | null }
  readonly members?: readonly SharedMember[]
}

/** Nobody can be invited while there is no Grove. */
export const InviteSheet = (_props: InviteSheetProps): ReactNode => null
