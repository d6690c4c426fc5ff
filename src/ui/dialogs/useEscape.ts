import { useEffect } from 'react'
import { dialogLayers, topLayer, type LayerToken } from './dialogLayers.ts'
import { useLatest } from '../page/useLatest.ts'

/** Under it lies what was up when it opened; any of that may be gone since. */
type Closer = { readonly under: readonly LayerToken[]; readonly close: () => void }

const closers: Closer[] = []

/** On the way down, so that one Escape closes a menu and never also the dialog in which it stands. */
function onKeyDown(event: KeyboardEvent): void {
  // With Ctrl or Alt it is a shortcut of the page.
  if (event.key !== 'Escape' || event.isComposing || event.ctrlKey || event.altKey) return
  const top = topLayer()
  const closer = closers.findLast(({ under }) => !top || under.includes(top))
  if (!closer) return
  event.preventDefault()
  event.stopPropagation()
  closer.close()
}

/**
 * For menus, popovers and pickers: while `active`, the next Escape anywhere calls `close` of the one opened last and
 * goes no further. One that a dialog has covered since waits until the dialog is gone.
 */
export function useEscape(active: boolean, close: () => void): void {
  const latest = useLatest(close)
  useEffect(() => {
    if (!active) return
    const closer: Closer = { under: [...dialogLayers], close: () => latest.current() }
    if (closers.length === 0) window.addEventListener('keydown', onKeyDown, true)
    closers.push(closer)
    return () => {
      closers.splice(closers.indexOf(closer), 1)
      if (closers.length === 0) window.removeEventListener('keydown', onKeyDown, true)
    }
  }, [active, latest])
}
