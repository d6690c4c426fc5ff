/*
 * Ties each scene id to the component that draws it, for `GoalCoverArt` to look up.
 */
import type { ComponentType } from 'react'
import type { CoverSceneId } from './coverPresets.ts'
import { CloudsScene } from './scenes/clouds.tsx'
import { DunesScene } from './scenes/dunes.tsx'
import { LakeScene } from './scenes/lake.tsx'
import { LeavesScene } from './scenes/leaves.tsx'
import { MountainScene } from './scenes/mountain.tsx'
import { NightScene } from './scenes/night.tsx'
import { PinesScene } from './scenes/pines.tsx'
import { RiverScene } from './scenes/river.tsx'
import { SeaScene } from './scenes/sea.tsx'
import { SproutScene } from './scenes/sprout.tsx'
import { SunriseScene } from './scenes/sunrise.tsx'
import { TerracesScene } from './scenes/terraces.tsx'

/**
 * The `Record` type makes the compiler refuse a preset without a scene, or a scene without a
 * preset. The order means nothing here; the one in `goalCoverPresets` decides the picker and the
 * default scenes.
 */
export const coverScenes: Readonly<Record<CoverSceneId, ComponentType>> = {
  mountain: MountainScene,
  sunrise: SunriseScene,
  sprout: SproutScene,
  river: RiverScene,
  night: NightScene,
  leaves: LeavesScene,
  dunes: DunesScene,
  pines: PinesScene,
  lake: LakeScene,
  terraces: TerracesScene,
  clouds: CloudsScene,
  sea: SeaScene,
}
