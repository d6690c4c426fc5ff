/*
 * Maps string keys such as 'room-lamp' to the builders of a model. The entries hold functions and
 * no finished shapes, so this table builds nothing until a caller runs one. A key that is not
 * listed gives undefined, which the Partial type makes a caller reckon with.
 */
import type { Shape } from '@/garden/scene/shapes/shapes.ts'
import { bookshelf, desk, deskScreen, lampPole, lampShade, painting, sideTable } from './models/pieces.ts'
import { cactus, monstera } from './models/plants.ts'
import { armchair, bed, chair, windowSeat } from './models/seats.ts'
import { cat, rug } from './models/soft.ts'

/** What gives light of its own. */
export type Shining = { readonly as: 'lamp' | 'screen'; readonly shapes: () => readonly Shape[] }

/**
 * Both parts are built round the same origin, so lampShade fits over lampPole without an offset.
 */
type Furniture = { readonly solid: () => readonly Shape[]; readonly shining?: Shining }

/** Every model stands round its own centre with its front towards +z. */
export const furniture: Readonly<Partial<Record<string, Furniture>>> = {
  'room-cactus': { solid: cactus },
  'room-plant': { solid: monstera },
  'room-sidetable': { solid: sideTable },
  'room-rug': { solid: rug },
  'room-chair': { solid: chair },
  'room-lamp': { solid: lampPole, shining: { as: 'lamp', shapes: lampShade } },
  'room-painting': { solid: painting },
  'room-armchair': { solid: armchair },
  'room-bookshelf': { solid: bookshelf },
  'room-desk': { solid: desk, shining: { as: 'screen', shapes: deskScreen } },
  'room-cat': { solid: cat },
  'room-window': { solid: windowSeat },
  'room-bed': { solid: bed },
}
