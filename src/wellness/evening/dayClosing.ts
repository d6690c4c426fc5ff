import { livedDay } from '@/dates/livedDay.ts'
import { storedValue } from '@/store/storedValue.ts'

/** The day key of the last closed day, on whichever PC; empty once the user has looked at it again. */
export const closedDay = storedValue({
  key: 'dashboard_day_closed',
  fallback: '',
  parse: String,
  plainText: true,
  follows: true,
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
  window.dispatchEvent(new Event('pellmora:day-closed'))
}

/** The user wants to look at the day again. What closing it has earned stays. */
export const reopenDay = (): void => void closedDay.set('')
