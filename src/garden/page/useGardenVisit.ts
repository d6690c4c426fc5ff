import { useEffect } from 'react'
import { dayMs } from '@/dates/milliseconds.ts'
import { useMayAdd } from '@/store/housekeeping.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { gardenService } from '../gardenService.ts'
import { advanceGrowth, gardenSummary } from '../model/growth.ts'
import type { GardenPlay } from './gardenPlay.ts'
import { gardenStore } from './gardenStore.ts'
import { speciesWord } from './gardenWords.ts'

const longAwayMs = 3 * dayMs

/** Starts the garden if need be, and tells what has happened since the last visit. */
async function arrive(play: GardenPlay, isGone: () => boolean): Promise<void> {
  await gardenService.ensureStarter()
  await gardenService.migrateAlbum()
  await gardenService.spreadPlants()
  const lastVisit = await gardenService.getLastVisit()
  await gardenStore.reload()
  if (isGone()) return
  const { plants } = gardenStore.rows()
  const now = new Date()
  if (lastVisit) {
    const since = Date.parse(lastVisit)
    const opened = plants.filter((plant) => Date.parse(advanceGrowth(plant, now).bloomed_at ?? '') > since)
    play.sparkle(...opened.map(({ id }) => id))
    if (opened.length === 1)
      toastSink()?.(`Your ${speciesWord(opened[0]!.species)} bloomed while you were away.`, 'success')
    if (opened.length > 1) toastSink()?.(`${opened.length} flowers bloomed while you were away.`, 'success')
    if (now.getTime() - since >= longAwayMs && gardenSummary(plants, now).thirsty > 0)
      toastSink()?.('They missed you. A little water and they will perk right up.')
  }
  await gardenService.setLastVisit()
}

export function useGardenVisit(play: GardenPlay): void {
  const mayAdd = useMayAdd()
  useEffect(() => {
    if (!mayAdd) return undefined
    let gone = false
    // The garden shows what it has; whatever failed here is tried again at the next visit.
    arrive(play, () => gone).catch(() => undefined)
    return () => {
      gone = true
      gardenService.setLastVisit().catch(() => undefined)
    }
  }, [play, mayAdd])
}
