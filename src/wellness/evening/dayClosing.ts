import { livedDay } from '@/dates/livedDay.ts'
import { storedValue } from '@/store/storedValue.ts'

/** The day key of the last closed day. */
export const closedDay = storedValue<string | null>({
  key: 'dashboard_day_closed',
  fallback: null,
  parse: String,
  plainText: true,
})

export const isDayClosed = (day: string = livedDay()): boolean => closedDay.get() === day

/** Closed days count for badges and quests. Nobody waits for that. */
async function markClosed(day: string): Promise<void> {
  const { rewardService } = await import('@/rewards/rewardService.ts')
  await rewardService.markDayClosed(day)
}

export function closeDay(day: string = livedDay()): void {
  markClosed(day).catch((error: unknown) => console.warn('The closed day was not noted:', error))
  closedDay.set(day)
}

/** The user wants to look at the day again. What closing it has earned stays. */
export const reopenDay = (): void => void closedDay.set(null)
