import { clamp } from '@/timer/timerMath.ts'

export const dialMinMinutes = 5
export const dialMaxMinutes = 120
export const dialStepMinutes = 5

const toStep = (minutes: number) => Math.round(minutes / dialStepMinutes) * dialStepMinutes
const onDial = (minutes: number) => clamp(minutes, dialMinMinutes, dialMaxMinutes)

type Point = { readonly x: number; readonly y: number }

/** Degrees clockwise from straight up, 0 to 360. */
export const pointAngle = (point: Point, centre: Point): number =>
  ((Math.atan2(point.x - centre.x, centre.y - point.y) * 180) / Math.PI + 360) % 360

/** The top of the dial is both its start and its end; the caller knows which of them is meant. */
export function minutesFromAngle(angle: number, { nearTopIsMax = false } = {}): number {
  const minutes = toStep((angle / 360) * dialMaxMinutes)
  return onDial(minutes === 0 && nearTopIsMax ? dialMaxMinutes : minutes)
}

export const dialFraction = (minutes: number): number => clamp(minutes / dialMaxMinutes, 0, 1)

/** How full the two bulbs are. The root makes the sand fall evenly to the eye although the bulbs are round. */
export function sandLevels(fractionLeft: number): { readonly top: number; readonly bottom: number } {
  const top = Math.sqrt(clamp(Number(fractionLeft) || 0, 0, 1))
  return { top, bottom: 1 - top }
}

/** A session length for a task: its estimate, put onto the dial. */
export const defaultMinutesForTask = (
  task: { readonly estimated_minutes?: number | null } | null | undefined,
  fallback = 25,
): number => (task?.estimated_minutes ? onDial(toStep(task.estimated_minutes)) : fallback)
