import { activities } from './art/activities.ts'
import { doodles } from './art/doodles.ts'
import { food } from './art/food.ts'
import { moods } from './art/moods.ts'
import { nature } from './art/nature.ts'
import { ink, type StickerArt } from './art/stickerArt.ts'
import { weather } from './art/weather.ts'

export type StickerGroup = {
  readonly id: string
  readonly label: string
  readonly items: readonly StickerArt[]
}

export const moodStickers: readonly StickerArt[] = moods

export const stickerGroups: readonly StickerGroup[] = [
  { id: 'moods', label: 'Moods', items: moods },
  { id: 'weather', label: 'Weather', items: weather },
  { id: 'food', label: 'Food', items: food },
  { id: 'activities', label: 'Activities', items: activities },
  { id: 'nature', label: 'Nature', items: nature },
  { id: 'doodles', label: 'Doodles', items: doodles },
]

const byId = new Map(stickerGroups.flatMap(({ items }) => items).map((item) => [item.id, item]))

/** Complete SVG markup, for the screen and for print; empty for an unknown sticker. */
export function renderSticker(id: string): string {
  const item = byId.get(id)
  if (!item) return ''
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="100%" height="100%" aria-hidden="true"><g stroke="${ink}" stroke-width="2" stroke-linejoin="round" stroke-linecap="round">${item.svg}</g></svg>`
}

export function searchStickers(text: string): readonly StickerArt[] {
  const wanted = text.trim().toLowerCase()
  return stickerGroups.flatMap(({ id, items }) =>
    items.filter(
      ({ name, tags }) =>
        id.includes(wanted) ||
        name.toLowerCase().includes(wanted) ||
        tags.some((tag) => tag.includes(wanted)),
    ),
  )
}
