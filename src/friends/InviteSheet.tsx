import type { ReactNode } from 'react'
import type { SharedMember } from '@bridge/grove.ts'

export type InviteSheetProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly goal?: { readonly id: string; readonly title: string; readonly shared_id: string | null }
  readonly members?: readonly SharedMember[]
}

/** Nobody can be invited yet. */
export const InviteSheet = (_props: InviteSheetProps): ReactNode => null
