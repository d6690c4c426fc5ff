import { accountScenes } from './accountScenes.ts'
import { calendarScenes } from './calendarScenes.ts'
import { diaryScenes } from './diaryScenes.ts'
import { focusScenes } from './focusScenes.ts'
import { frameScenes } from './frameScenes.ts'
import { gardenScenes } from './gardenScenes.ts'
import { goalScenes } from './goalScenes.ts'
import { groveScenes } from './groveScenes.ts'
import { habitScenes } from './habitScenes.ts'
import { noteScenes } from './noteScenes.ts'
import { profileScenes } from './profileScenes.ts'
import { revealScenes } from './revealScenes.ts'
import { rewardScenes } from './rewardScenes.ts'
import type { Scene } from './scene.ts'
import { taskScenes } from './taskScenes.ts'
import { todayPageScenes } from './todayPageScenes.ts'
import { todayScenes } from './todayScenes.ts'
import { wellnessScenes } from './wellnessScenes.ts'

export const scenes: readonly Scene[] = [
  ...todayPageScenes,
  ...todayScenes,
  ...taskScenes,
  ...calendarScenes,
  ...frameScenes,
  ...accountScenes,
  ...focusScenes,
  ...goalScenes,
  ...habitScenes,
  ...groveScenes,
  ...noteScenes,
  ...wellnessScenes,
  ...diaryScenes,
  ...profileScenes,
  ...revealScenes,
  ...rewardScenes,
  ...gardenScenes,
]
