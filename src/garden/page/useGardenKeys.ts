import { useEffect, useRef } from 'react'
import { arrowSteps } from '../model/steps.ts'
import { useGameKeys } from '../shell/useGameKeys.ts'
import type { GardenPlay } from './gardenPlay.ts'
import { toolOrder } from './GardenTools.tsx'

const isInPanel = (target: EventTarget | null) =>
  target instanceof Element && target.closest('aside, [role="dialog"]') !== null

/** The numbers choose a tool, the arrows a tile, and Enter uses the one on the other. */
export function useGardenKeys(play: GardenPlay): void {
  // Enter belongs to the button that has the focus, until the arrows have pointed at a tile.
  const isWalking = useRef(false)
  useEffect(() => {
    const stop = () => {
      isWalking.current = false
    }
    window.addEventListener('pointermove', stop)
    return () => window.removeEventListener('pointermove', stop)
  }, [])

  useGameKeys(({ key, target }) => {
    const tool = key === 'Escape' ? 'water' : toolOrder[Number(key) - 1]
    const step = arrowSteps[key]
    if (tool) play.chooseTool(tool)
    else if (step && !isInPanel(target)) {
      play.step(step)
      isWalking.current = true
    } else if (key === 'Enter' && isWalking.current) {
      const { hover } = play.state.getState()
      if (hover) play.clickTile(hover)
    } else {
      if (key === 'Tab') isWalking.current = false
      return false
    }
    return true
  })
}
