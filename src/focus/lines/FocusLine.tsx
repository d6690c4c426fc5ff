import { useEffect, useState, type CSSProperties } from 'react'
import { classes } from '@/ui/page/classes.ts'
import {
  Coffee,
  Flag,
  Mountain,
  ParkingCircle,
  Pause,
  Sprout,
  Sunrise,
  Waves,
  type IconComponent,
} from '@/ui/icons/icons.tsx'
import { useReducedMotion } from '@/ui/page/useReducedMotion.ts'
import styles from './FocusLine.module.css'
import { focusLineFor, focusMoment, type FocusLineState, type FocusMoment } from './focusLines.ts'

export type FocusLineProps = Omit<FocusLineState, 'now'> & {
  readonly enabled?: boolean
  readonly taskTitle?: string
  readonly seed?: string
  /** The short lines of the mini timer window. */
  readonly short?: boolean
  /** A card that keeps its place when there is no line. */
  readonly card?: boolean
  readonly className?: string
  readonly style?: CSSProperties
}

export const focusLineIcons: Readonly<Record<FocusMoment, IconComponent>> = {
  setup: Sunrise,
  start: Sprout,
  middle: Waves,
  deep: Mountain,
  end: Flag,
  parked: ParkingCircle,
  paused: Pause,
  break: Coffee,
}

const fadeMs = 200

/** Follows the target with a fade, and never changes a line that the pointer rests on. */
function useSettledLine(
  target: string,
  isHeld: boolean,
): { readonly shown: string; readonly isFading: boolean } {
  const [shown, setShown] = useState(target)
  const isStill = useReducedMotion()
  const isDue = target !== shown && !(isHeld && target)
  const needsNoFade = isStill || !shown || !target
  if (isDue && needsNoFade) setShown(target)
  const isFading = isDue && !needsNoFade

  useEffect(() => {
    if (!isFading) return undefined
    const timer = setTimeout(() => setShown(target), fadeMs)
    return () => clearTimeout(timer)
  }, [isFading, target])

  return { shown, isFading }
}

/** One calm sentence that fits the moment of the session. It is drawn anew each second while the timer runs. */
export function FocusLine({
  enabled = true,
  taskTitle = '',
  seed = '',
  short = false,
  card = false,
  className,
  style,
  ...state
}: FocusLineProps) {
  const [isHovered, setHovered] = useState(false)
  const target = enabled ? focusLineFor(state, { seed, taskTitle, short }) : ''
  const { shown, isFading } = useSettledLine(target, isHovered)
  const hold = { onPointerEnter: () => setHovered(true), onPointerLeave: () => setHovered(false) }
  const text = classes(styles.text, isFading && styles.fading)

  if (card) {
    if (!enabled) return null
    const Icon = focusLineIcons[focusMoment(state) ?? 'start']
    return (
      <div
        className={classes(styles.card, !shown && styles.empty)}
        data-session={state.sessionType}
        {...hold}
      >
        <Icon size={18} className={styles.icon} />
        <p className={text} aria-live="off">
          {shown}
        </p>
      </div>
    )
  }
  if (!shown) return null
  return (
    <p className={classes(styles.plain, text, className)} style={style} aria-live="off" {...hold}>
      {shown}
    </p>
  )
}
