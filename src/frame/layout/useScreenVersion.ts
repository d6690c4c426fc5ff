import { useEffect, useState } from 'react'
import { useSyncRefresh } from '@/account/useSyncRefresh.ts'
import { dialogLayers } from '@/ui/dialogs/dialogLayers.ts'

const checkEvery = 400

function isUserBusy(): boolean {
  const focused = document.activeElement
  return (
    dialogLayers.length > 0 ||
    (focused instanceof HTMLElement &&
      (focused.isContentEditable || ['INPUT', 'TEXTAREA', 'SELECT'].includes(focused.tagName)))
  )
}

/**
 * Changes when the open screen has to be built afresh because a sync wrote its rows. That throws away open dialogs
 * and typed text, so it waits until there are none.
 */
export function useScreenVersion(): number {
  const wanted = useSyncRefresh()
  const [version, setVersion] = useState(wanted)
  useEffect(() => {
    if (version === wanted) return undefined
    const adopt = () => {
      if (!isUserBusy()) setVersion(wanted)
    }
    const first = setTimeout(adopt)
    const timer = setInterval(adopt, checkEvery)
    return () => {
      clearTimeout(first)
      clearInterval(timer)
    }
  }, [version, wanted])
  return version
}
