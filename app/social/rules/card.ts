import { ABOUT_LENGTH, cleanName, cutText, formatCode, validAvatar } from '@bridge/groveRules.ts'
import type { GroveCard } from '@bridge/status.ts'

/** My row of `social_profiles`. */
export type ProfileRow = {
  readonly user_id: string
  readonly display_name: string
  readonly avatar: string | null
  readonly about: string | null
  readonly approve_followers: boolean | null
  readonly findable: boolean | null
  readonly leaves_from: 'grove' | 'off' | null
  readonly created_at: string | null
}
export type ProfilePatch = Partial<Omit<ProfileRow, 'user_id' | 'created_at'>>

/** The columns that a change of the card writes; what is unknown or wrong is left out. */
export function profilePatch(card: unknown): ProfilePatch {
  if (typeof card !== 'object' || card === null) return {}
  const { displayName, avatar, about, approveFollowers, findable, leavesFrom } = card as Readonly<
    Record<string, unknown>
  >
  const name = cleanName(displayName)
  return {
    ...(name !== '' && { display_name: name }),
    ...('avatar' in card && validAvatar(avatar) && { avatar: avatar ?? null }),
    ...('about' in card && { about: about ? cutText(String(about), ABOUT_LENGTH) : null }),
    ...(typeof approveFollowers === 'boolean' && { approve_followers: approveFollowers }),
    ...(typeof findable === 'boolean' && { findable }),
    ...((leavesFrom === 'grove' || leavesFrom === 'off') && { leaves_from: leavesFrom }),
  }
}

/** The order of the fields stays: cards are compared as JSON text. */
export function toMe(userId: string, row: ProfileRow | null, code: string | null): GroveCard | null {
  if (!row) return null
  return {
    userId,
    displayName: row.display_name,
    avatar: row.avatar || null,
    about: row.about || null,
    approveFollowers: row.approve_followers !== false,
    findable: row.findable !== false,
    leavesFrom: row.leaves_from || 'grove',
    code: code || null,
    codeText: formatCode(code),
    createdAt: row.created_at || null,
  }
}
