import { Activity, useEffect, useState, type ReactNode } from 'react'
import { createPortal } from 'react-dom'

/** In quiet moments. A screen that shows nothing, or fails, is left alone then: it will say so when it is opened. */
const patience = 50

/** The browser keeps the styles and the shapes of words that it has once worked out. Nothing of this is ever painted. */
function layOut(stage: HTMLElement): void {
  // In a form of its own, the copy's radio buttons cannot switch off those of the page.
  const copy = document.createElement('form')
  copy.style.cssText = 'position: fixed; inset: 0; contain: strict'
  copy.append(...stage.cloneNode(true).childNodes)
  for (const part of copy.children) (part as HTMLElement).style.removeProperty('display')
  document.querySelector('main')?.append(copy)
  copy.getBoundingClientRect()
  copy.remove()
}

/**
 * Draws each screen once in a quiet moment, where nobody sees it, and forgets it: its first visit then finds the code
 * compiled and the rows sorted. A hidden screen runs none of its effects, so it neither reads nor writes.
 */
export function Rehearsal({ screens }: { readonly screens: readonly ReactNode[] }) {
  const [stage] = useState(() => document.createElement('div'))
  const [index, setIndex] = useState(0)
  const isOver = index === screens.length
  useEffect(() => {
    if (isOver) return
    let request = 0
    let looks = 0
    const look = () => {
      request = requestIdleCallback(() => {
        const isDrawn = stage.hasChildNodes()
        if (!isDrawn && ++looks < patience) return look()
        if (isDrawn) layOut(stage)
        setIndex(index + 1)
      })
    }
    look()
    return () => cancelIdleCallback(request)
  }, [stage, index, isOver])
  if (isOver) return null
  return createPortal(
    <Activity key={index} mode="hidden">
      {screens[index]}
    </Activity>,
    stage,
  )
}
