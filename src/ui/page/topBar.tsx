import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { Button } from '../controls/Button.tsx'
import { ArrowLeft } from '../icons/icons.tsx'

type TopBar = {
  /** Where the way back from a page stands, once the bar is drawn. */
  readonly start: HTMLElement | null
  /** While a page's large title is in sight, the bar does not repeat it. */
  readonly isTitleInSight: boolean
}

export const topBar = createStore<TopBar>(() => ({ start: null, isTitleInSight: false }))

/** Leads from a page to the one above it. It stands in the top bar, so that all titles begin at one height. */
export function WayBack({
  children,
  onClick,
}: {
  readonly children: ReactNode
  readonly onClick: () => void
}) {
  const start = useStore(topBar, (bar) => bar.start)
  const button = (
    <Button variant="quiet" size="sm" icon={ArrowLeft} onClick={onClick}>
      {children}
    </Button>
  )
  return start ? createPortal(button, start) : button
}
