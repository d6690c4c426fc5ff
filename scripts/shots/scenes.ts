import { accountScenes } from './accountScenes.ts'
import { calendarScenes } from './calendarScenes.ts'
import { diaryScenes } from './diaryScenes.ts'
import { focusScenes } from './focusScenes.ts'
import { frameScenes } from './frameScenes.ts'
import { plotScenes, roomScenes } from './gardenScenes.ts'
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

/** Photographed side by side, each group by an application of its own. */
export const sceneGroups: readonly (readonly Scene[])[] = [
  plotScenes,
  roomScenes,
  [...revealScenes, ...rewardScenes],
  frameScenes,
  taskScenes,
  calendarScenes,
  groveScenes,
  goalScenes,
  noteScenes,
  focusScenes,
  accountScenes,
  diaryScenes,
  wellnessScenes,
  [...todayPageScenes, ...todayScenes],
  [...habitScenes, ...profileScenes],
]
