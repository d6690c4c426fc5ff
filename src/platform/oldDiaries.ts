import type { OldDiary, SealedDiary } from '@bridge/appBridge.ts'
import { getBridge } from './bridge.ts'

export const readOldDiaries = async (): Promise<readonly OldDiary[]> =>
  (await getBridge()?.readOldDiaries?.()) ?? []

export const sealOldDiary = async (sealed: SealedDiary): Promise<void> => getBridge()?.sealOldDiary?.(sealed)
