import type { ReactNode } from 'react'
import { Mascot } from './Mascot.tsx'
import type { mascotArt } from './mascotArt.tsx'

export type MascotId = keyof typeof mascotArt
export type MascotAvatar = { readonly id: MascotId; readonly name: string; readonly picture: ReactNode }

const names: Readonly<Record<MascotId, string>> = {
  cat: 'Blinking cat',
  sprout: 'Swaying sprout',
  moon: 'Sleepy moon',
  coffee: 'Coffee cup',
  blob: 'Bouncing blob',
  fox: 'Fox',
  owl: 'Owl',
  whale: 'Whale',
  candle: 'Candle',
  hourglass: 'Hourglass',
  cloud: 'Rain cloud',
  bunny: 'Hopping bunny',
}

const prefix = 'mascot:'

/** The drawn pictures that a person can choose for themselves, in the order in which they are offered. */
export const mascotAvatars: readonly MascotAvatar[] = (Object.keys(names) as MascotId[]).map((id) => ({
  id,
  name: names[id],
  picture: <Mascot id={id} />,
}))

export const mascotValue = (id: string): string => prefix + id

/** The mascot that an avatar value names, or null. */
export const mascotFor = (avatar: string | null | undefined): MascotAvatar | null =>
  (avatar?.startsWith(prefix) && mascotAvatars.find(({ id }) => id === avatar.slice(prefix.length))) || null
