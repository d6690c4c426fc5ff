import { useId, useLayoutEffect, useRef, type KeyboardEvent, type PointerEvent } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { clamp } from '@/timer/timerMath.ts'
import {
  dialFraction,
  dialMaxMinutes,
  dialMinMinutes,
  dialStepMinutes,
  minutesFromAngle,
  pointAngle,
} from './dialMath.ts'
import { Hourglass } from './Hourglass.tsx'
import styles from './HourglassDial.module.css'
import { hourglassGeometry as geometry } from './hourglassGeometry.ts'
import type { TimerMode } from '@/timer/timerTypes.ts'
import '../session.css'

export type HourglassDialProps = {
  readonly mode?: TimerMode
  readonly durationMinutes?: number
  /** Share of the session left, 0 to 1. */
  readonly remaining?: number
  /** Without it the dial takes no input. */
  readonly onChangeMinutes?: (minutes: number) => void
  readonly label?: string
}

const { space, centre, ringRadius, ringLength } = geometry

const ticks = Array.from({ length: dialMaxMinutes / dialStepMinutes }, (_, index) => {
  const minutes = index * dialStepMinutes
  const isMajor = minutes % 30 === 0
  return { minutes, isMajor, inner: ringRadius - (isMajor ? 30 : 24), outer: ringRadius - 18 }
})

const steps: Readonly<Record<string, (minutes: number) => number>> = {
  ArrowUp: (minutes) => minutes + 5,
  ArrowRight: (minutes) => minutes + 5,
  ArrowDown: (minutes) => minutes - 5,
  ArrowLeft: (minutes) => minutes - 5,
  PageUp: (minutes) => minutes + 15,
  PageDown: (minutes) => minutes - 15,
  Home: () => dialMinMinutes,
  End: () => dialMaxMinutes,
}

function useDialInput(minutes: number, onChange: ((minutes: number) => void) | undefined) {
  const isDragging = useRef(false)
  // Quick key presses add up before the caller has drawn the first of them.
  const latest = useRef(minutes)
  useLayoutEffect(() => {
    latest.current = minutes
  }, [minutes])

  if (!onChange) return {}
  const report = (next: number) => {
    latest.current = clamp(next, dialMinMinutes, dialMaxMinutes)
    onChange(latest.current)
  }
  const applyPoint = (event: PointerEvent<HTMLElement>) => {
    const box = event.currentTarget.getBoundingClientRect()
    const point = {
      x: ((event.clientX - box.left) / box.width) * space,
      y: ((event.clientY - box.top) / box.height) * space,
    }
    const angle = pointAngle(point, { x: centre, y: centre })
    report(minutesFromAngle(angle, { nearTopIsMax: latest.current > 60 }))
  }
  const endDrag = () => {
    isDragging.current = false
  }
  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      isDragging.current = true
      try {
        event.currentTarget.setPointerCapture(event.pointerId)
      } catch {
        // The drag then ends at the dial's edge.
      }
      applyPoint(event)
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      if (isDragging.current) applyPoint(event)
    },
    onPointerUp: endDrag,
    onPointerCancel: endDrag,
    onKeyDown(event: KeyboardEvent) {
      const step = Object.hasOwn(steps, event.key) ? steps[event.key] : undefined
      if (!step || event.ctrlKey || event.altKey || event.metaKey) return
      event.preventDefault()
      report(step(latest.current))
    },
  }
}

/** Chooses the session length while the timer is set up, and shows the time left while it runs. */
export function HourglassDial({
  mode = 'setup',
  durationMinutes = 25,
  remaining = 1,
  onChangeMinutes,
  label = 'Session length',
}: HourglassDialProps) {
  const id = useId()
  const isSetup = mode === 'setup'
  const input = useDialInput(durationMinutes, isSetup ? onChangeMinutes : undefined)
  const left = clamp(remaining, 0, 1)
  const ring = isSetup ? dialFraction(durationMinutes) : mode === 'completed' ? 1 : left
  const sandLeft = isSetup ? 1 : mode === 'completed' ? 0 : left

  const role = isSetup
    ? {
        role: 'slider',
        tabIndex: 0,
        'aria-label': label,
        'aria-valuemin': dialMinMinutes,
        'aria-valuemax': dialMaxMinutes,
        'aria-valuenow': durationMinutes,
        'aria-valuetext': countLabel(durationMinutes, 'minute'),
      }
    : { role: 'img', 'aria-label': `Focus timer, ${Math.round(ring * 100)} percent left` }

  return (
    <div
      className={styles.dial}
      data-mode={mode}
      data-editable={isSetup && onChangeMinutes ? '' : undefined}
      {...role}
      {...input}
    >
      <svg viewBox={`0 0 ${space} ${space}`} aria-hidden="true">
        <defs>
          <radialGradient id={`${id}halo`}>
            <stop offset="0.6" className={styles.haloStop} stopOpacity="0" />
            <stop offset="1" className={styles.haloStop} stopOpacity="0.1" />
          </radialGradient>
          <linearGradient id={`${id}ring`} x1="0" y1="0" x2="1" y2="1">
            <stop offset="0" className={styles.ringStart} />
            <stop offset="1" className={styles.ringEnd} />
          </linearGradient>
        </defs>

        <circle
          className={styles.halo}
          cx={centre}
          cy={centre}
          r={geometry.haloRadius}
          fill={`url(#${id}halo)`}
        />
        {ticks.map(({ minutes, isMajor, inner, outer }) => (
          <line
            key={minutes}
            className={styles.tick}
            data-lit={isSetup && minutes < durationMinutes ? '' : undefined}
            strokeWidth={isMajor ? 3 : 2}
            x1={centre}
            x2={centre}
            y1={centre - outer}
            y2={centre - inner}
            transform={`rotate(${(minutes / dialMaxMinutes) * 360} ${centre} ${centre})`}
          />
        ))}
        <circle className={styles.track} cx={centre} cy={centre} r={ringRadius} />
        <circle
          className={styles.ring}
          cx={centre}
          cy={centre}
          r={ringRadius}
          stroke={`url(#${id}ring)`}
          transform={`rotate(-90 ${centre} ${centre})`}
          style={{ strokeDasharray: ringLength, strokeDashoffset: ringLength * (1 - ring) }}
          // A round end of nothing would still leave a dot.
          visibility={ring > 0 ? undefined : 'hidden'}
        />
        <Hourglass left={sandLeft} isFalling={mode === 'running' && sandLeft > 0.001} />
        {isSetup && (
          <g className={styles.knob} style={{ transform: `rotate(${ring * 360}deg)` }}>
            <circle className={styles.knobHalo} cx={centre} cy={centre - ringRadius} r="15" />
            <circle className={styles.knobDot} cx={centre} cy={centre - ringRadius} r="10" />
          </g>
        )}
      </svg>
    </div>
  )
}
