import type { Article } from './article.ts'
import { brainFood } from './texts/brainFood.ts'
import { breaks } from './texts/breaks.ts'
import { burnout } from './texts/burnout.ts'
import { deepWork } from './texts/deepWork.ts'
import { digitalMinimalism } from './texts/digitalMinimalism.ts'
import { exercise } from './texts/exercise.ts'
import { goals } from './texts/goals.ts'
import { gratitude } from './texts/gratitude.ts'
import { hydration } from './texts/hydration.ts'
import { journaling } from './texts/journaling.ts'
import { mindfulness } from './texts/mindfulness.ts'
import { mornings } from './texts/mornings.ts'
import { music } from './texts/music.ts'
import { pomodoro } from './texts/pomodoro.ts'
import { reading } from './texts/reading.ts'
import { remoteWork } from './texts/remoteWork.ts'
import { sayingNo } from './texts/sayingNo.ts'
import { sleep } from './texts/sleep.ts'
import { twoMinutes } from './texts/twoMinutes.ts'
import { workspace } from './texts/workspace.ts'

/** In the order of the library. */
export const wellnessArticles: readonly Article[] = [
  deepWork,
  mindfulness,
  sleep,
  digitalMinimalism,
  pomodoro,
  remoteWork,
  brainFood,
  sayingNo,
  mornings,
  burnout,
  twoMinutes,
  hydration,
  journaling,
  exercise,
  workspace,
  breaks,
  reading,
  music,
  goals,
  gratitude,
]
