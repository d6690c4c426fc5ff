import { dayMinutes } from './dates.ts'

/** "9:00" gives 540; anything else the fallback. */
export function clockTextMinutes(text: string | null | undefined, fallback: number): number {
  const parts = /^(\d{1,2}):(\d{2})$/.exec(text ?? '')
  return parts ? Number(parts[1]) * 60 + Number(parts[2]) : fallback
}

export type WorkHours = { readonly workStart?: string | undefined; readonly workEnd?: string | undefined }

/** In minutes after midnight. Work until 0:00 fills the rest of its day. */
export const workMinutes = ({
  workStart,
  workEnd,
}: WorkHours): { readonly from: number; readonly to: number } => ({
  from: clockTextMinutes(workStart, 9 * 60),
  to: clockTextMinutes(workEnd, 18 * 60) || dayMinutes,
})
