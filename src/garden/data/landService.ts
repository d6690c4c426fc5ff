/*
 * Decides whether the garden can take a bought item and writes it into the database. Land has to
 * pass checks on its number and its place; other items become seeds. `ownedStatements` runs the
 * checks and only returns the SQL, so that a caller can write it in one go with other statements,
 * while `addOwned` runs it at once.
 */
import type { Statement } from '@bridge/appBridge.ts'
import { runQuery, runTogether } from '@/platform/index.ts'
import { Refusal } from '@/platform/refusal.ts'
import {
  type GardenLandRow,
  isExpansionSite,
  type LandBlock,
  landPatchId,
  nextLandPatchNumber,
  ownedLandBlocks,
} from '../model/land.ts'
import { landPatchById, seedPacks, seedsPerPack } from '../model/packs.ts'
import { addSeeds } from './seedService.ts'

/** A shop item that the garden is given. */
export type GardenPurchase = {
  readonly id: string
  readonly kind?: string | undefined
  readonly species?: string | undefined
}
export type PurchaseOptions = { readonly site?: LandBlock | undefined }

const listLand = (): Promise<GardenLandRow[]> =>
  runQuery<GardenLandRow>('SELECT * FROM garden_land ORDER BY bought_at ASC')

async function validatePurchase(item: GardenPurchase, { site }: PurchaseOptions = {}): Promise<true> {
  if (item.kind !== 'land') return true
  const patch = landPatchById[item.id]
  if (!patch?.available) throw new Refusal('That patch opens in a later update.')
  const land = await listLand()
  const next = nextLandPatchNumber(land)
  // The `@` ends the number, so that patch 1 does not match an id that begins with `p10@`. If the
  // next number is 3, patches 1 and 2 are refused here and patch 4 below.
  if (patch.n < next || land.some(({ patch_id }) => patch_id.startsWith(`p${patch.n}@`)))
    throw new Refusal('You already own that patch.')
  if (patch.n > next) throw new Refusal('Buy the earlier patch first.')
  // The place is checked against the land owned now, so a site chosen earlier is tested again at
  // purchase.
  if (!site || !isExpansionSite(ownedLandBlocks(land), site.bx, site.bz))
    throw new Refusal('Pick a signpost next to your garden.')
  return true
}

/** What hands a bought thing over. Written together with its payment, neither can go missing. */
async function ownedStatements(item: GardenPurchase, options: PurchaseOptions = {}): Promise<Statement[]> {
  // A refusal throws here, before any statement exists, so nothing is written for it.
  await validatePurchase(item, options)
  const patch = landPatchById[item.id]
  if (patch && options.site) {
    const { bx, bz } = options.site
    return [
      {
        sql: 'INSERT OR IGNORE INTO garden_land (patch_id, bought_at) VALUES (?, ?)',
        params: [landPatchId(patch.n, bx, bz), new Date().toISOString()],
      },
    ]
  }
  // A species named on the item wins; otherwise the seed pack with the same id supplies it. An
  // item with neither is an error, not a `Refusal`.
  const species = item.species ?? seedPacks.find(({ id }) => id === item.id)?.species
  if (!species) throw new Error(`The garden knows no "${item.id}"`)
  return [addSeeds(species, seedsPerPack)]
}

export const landService = {
  /** In the order in which it was bought. */
  listLand,
  /** Fails with the sentence to show when the garden cannot take the item. */
  validatePurchase,
  ownedStatements,
  addOwned: async (item: GardenPurchase, options: PurchaseOptions = {}): Promise<void> =>
    runTogether(await ownedStatements(item, options)),
}
