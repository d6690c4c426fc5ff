/*
 * Words amounts of days and coins through the shared `countLabel`.
 */
import { countLabel } from '@/dates/dates.ts'

export const daysWord = (days: number): string => countLabel(days, 'day')
export const coinsToGo = (coins: number): string => `${countLabel(coins, 'coin')} to go`
