import type { KeyboardEvent } from 'react'

const steps: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/** How far a key goes in a group of choices; 0 unless it is an arrow. */
export const arrowStep = (key: string): number => steps[key] ?? 0

/** Carries the focus to the next radio of the group, round its ends. Answers its place, or null for other keys. */
export function focusNextRadio(event: KeyboardEvent<HTMLElement>): number | null {
  const step = arrowStep(event.key)
  if (step === 0) return null
  event.preventDefault()
  const radios = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="radio"]')]
  const from = radios.indexOf(document.activeElement as HTMLElement)
  const next = (from + step + radios.length) % radios.length
  radios[next]?.focus()
  return next
}
