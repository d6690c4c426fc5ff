import { fnv1a } from '@/random/seeded.ts'
import type { Goal } from '../goal.ts'

/** The picker shows them in this order, and a goal without a cover finds its scene by its place in it. */
export const goalCoverPresets = [
  { id: 'mountain', label: 'Mountain path' },
  { id: 'sunrise', label: 'Sunrise' },
  { id: 'sprout', label: 'First sprout' },
  { id: 'river', label: 'River valley' },
  { id: 'night', label: 'Starry night' },
  { id: 'leaves', label: 'Paper leaves' },
  { id: 'dunes', label: 'Quiet dunes' },
  { id: 'pines', label: 'Pine mist' },
  { id: 'lake', label: 'Still lake' },
  { id: 'terraces', label: 'Terraces' },
  { id: 'clouds', label: 'Above the clouds' },
  { id: 'sea', label: 'Open sea' },
] as const
export type CoverSceneId = (typeof goalCoverPresets)[number]['id']

/** What an uploaded picture may weigh once it has been prepared. */
export const goalCoverMaxBytes = 200 * 1024

export type ResolvedCover =
  /** Without a source while the picture is still to be read. */
  | { readonly kind: 'image'; readonly src: string; readonly pos: number }
  | { readonly kind: 'preset'; readonly id: CoverSceneId; readonly chosen: boolean }

export type CoverValue = Partial<Pick<Goal, 'cover' | 'cover_pos'>>
export type CoveredGoal = CoverValue & Partial<Pick<Goal, 'id' | 'title'>>

const presetPrefix = 'preset:'

/** Uploaded pictures are far longer than anything else that can stand in the column. */
export const longestShortCover = 200
const markPrefix = 'picture:'
/** Enough of a picture to know it again. Lists of goals hold it in place of the picture. */
export const coverMark = (cover: string): string => `${markPrefix}${cover.length} ${cover.slice(-60)}`
export const isCoverMark = (cover: unknown): cover is `picture:${string}` =>
  typeof cover === 'string' && cover.startsWith(markPrefix)
const middle = 50

export const presetCover = (id: CoverSceneId): string => presetPrefix + id

export const coverSceneId = (id: string): CoverSceneId | undefined =>
  goalCoverPresets.find((preset) => preset.id === id)?.id

/** Strict, because the covers of shared goals come from other people. */
export const isCoverDataUrl = (value: unknown): value is `data:image/${string}` =>
  typeof value === 'string' && /^data:image\/(?:jpeg|webp|png);base64,[A-Za-z0-9+/=]+$/.test(value)

function focalPoint(value: unknown): number {
  const position = value === null || value === undefined ? Number.NaN : Number(value)
  return Number.isNaN(position) ? middle : Math.min(100, Math.max(0, Math.round(position)))
}

/** Goes by the id, so that a new title never changes the picture. */
export function defaultCoverPreset(goal: CoveredGoal): CoverSceneId {
  const index = fnv1a(goal.id || goal.title || '') % goalCoverPresets.length
  return goalCoverPresets[index]!.id
}

export function resolveGoalCover(goal: CoveredGoal): ResolvedCover {
  const { cover } = goal
  if (isCoverMark(cover)) return { kind: 'image', src: '', pos: focalPoint(goal.cover_pos) }
  if (isCoverDataUrl(cover)) return { kind: 'image', src: cover, pos: focalPoint(goal.cover_pos) }
  const chosen = cover?.startsWith(presetPrefix) ? coverSceneId(cover.slice(presetPrefix.length)) : undefined
  return { kind: 'preset', id: chosen ?? defaultCoverPreset(goal), chosen: chosen !== undefined }
}
