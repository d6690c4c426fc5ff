import type { Profile } from '@/settings/profile.tsx'

/** Up to two letters that stand for a name. */
export function nameInitials(name: string): string {
  const [first = '', second] = name.match(/[a-z]+/gi) ?? []
  return (second ? first.slice(0, 1) + second.slice(0, 1) : first.slice(0, 2)).toUpperCase()
}

/** What friends see in place of the profile's picture: a mascot or initials. An uploaded photo is never shared. */
export function groveAvatarFor({ photo, name }: Pick<Profile, 'photo' | 'name'>): string | null {
  if (photo && /^mascot:[a-z0-9-]{1,24}$/.test(photo)) return photo
  const initials = nameInitials(name)
  return initials ? `initials:${initials}` : null
}

export const avatarInitials = (avatar: string | null | undefined): string | null =>
  avatar?.startsWith('initials:') ? avatar.slice('initials:'.length).slice(0, 2) : null
