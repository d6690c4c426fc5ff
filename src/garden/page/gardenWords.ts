import { countLabel } from '@/dates/dates.ts'
import { daysToAfford } from '../shop/savings.ts'
import type { CoachStep } from '../shell/coachSteps.ts'
import { type GardenPlant, type GardenSummary, type PlantStatus, stageLabels } from '../model/growth.ts'
import { speciesById } from '../model/species.ts'

export type GardenTool = 'water' | 'sun' | 'plant' | 'pick'
/** A plant and how it is doing now. */
export type PlantView = { readonly plant: GardenPlant; readonly status: PlantStatus }

export const gardenCoachSteps: readonly CoachStep[] = [
  {
    title: 'Water your plants',
    body: 'Pick the watering can, then click a plant. A little water each day keeps everything growing.',
  },
  {
    title: 'Seeds and sunshine',
    body: 'Seeds in your pouch go on empty soil. A focus session of 10+ minutes gives sunshine that helps one plant grow.',
  },
  {
    title: 'Come back tomorrow',
    body: 'Nothing dies and nothing is lost while you are away. Plants just wait, and show you what bloomed.',
  },
]

export const speciesName = (species: string): string => speciesById[species]?.name ?? 'Flower'
export const speciesWord = (species: string): string => speciesName(species).toLowerCase()

export function statusLine({ count, thirsty, next }: GardenSummary): string {
  if (count === 0) return 'A fresh plot, waiting for you.'
  const mood = thirsty > 0 ? `${countLabel(thirsty, 'flower')} would love water` : 'Everyone is happy'
  return next ? `${mood} · ${speciesName(next.species)}: ${next.text.toLowerCase()}` : mood
}

export function plantHint({ plant, status }: PlantView): string {
  const detail = status.thirsty && !status.dry ? 'would love water' : status.etaText
  return [...new Set([speciesName(plant.species), stageLabels[status.stage], detail])].join(' · ')
}

export function toolHint(tool: GardenTool, sunshine: number, seed: string | null): string {
  switch (tool) {
    case 'water':
      return 'Click a plant to water it. Drag to turn the view.'
    case 'pick':
      return 'Click a flower in bloom to pick it. It grows back in a day or two.'
    case 'sun':
      return sunshine > 0
        ? 'Pick a plant to give sunshine.'
        : 'No sunshine yet. Focus 10+ minutes to earn some.'
    case 'plant':
      return seed ? `Click empty soil to plant ${speciesWord(seed)}.` : 'Pick a seed in Seeds first.'
  }
}

/** How far the coins are from the next patch. */
export function savingsText(price: number, balance: number, pace: number): string {
  if (balance >= price) return 'Pick a signpost in the garden, or use the button.'
  const days = daysToAfford(price, balance, pace) ?? 0
  const wait = days > 0 ? `, about ${countLabel(days, 'day')} at your pace` : ''
  return `${countLabel(price - balance, 'coin')} to go${wait}.`
}
