import { isRecord, readStoredJson } from './pageStorage.ts'

export type QuietHours = { readonly enabled: boolean; readonly from: string; readonly to: string }

/** "22:00" gives 1320. Text that is no clock time gives NaN, which compares false with every minute. */
export function clockToMinutes(clock: string): number {
  const parts = /^(\d{1,2}):(\d{2})/.exec(clock)
  return parts ? Number(parts[1]) * 60 + Number(parts[2]) : Number.NaN
}

export function isQuietHours(quiet: Partial<QuietHours> | null | undefined, at: Date = new Date()): boolean {
  if (!quiet?.enabled) return false
  const from = clockToMinutes(quiet.from ?? '22:00')
  const to = clockToMinutes(quiet.to ?? '07:00')
  if (from === to) return false
  const minute = at.getHours() * 60 + at.getMinutes()
  return from < to ? from <= minute && minute < to : minute >= from || minute < to
}

/** Reads the stored settings, so that it also answers in windows without a settings provider. */
export function quietHoursNow(at?: Date): boolean {
  const settings = readStoredJson('app-settings')
  const notifications = isRecord(settings) ? settings.notifications : undefined
  const quiet = isRecord(notifications) ? notifications.quiet : undefined
  return isRecord(quiet) && isQuietHours(quiet as Partial<QuietHours>, at)
}
