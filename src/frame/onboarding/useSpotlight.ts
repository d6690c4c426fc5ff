import { useEffect, useEffectEvent, useState } from 'react'
import { sameRect, tourTargetSelector, visibleRect, type SpotRect } from './spotlight.ts'
import type { TourStep } from './tourSteps.ts'

/** ms. */
const targetWaitLimit = 2000
const searchPause = 80
const followPause = 120
/** A new screen needs a moment before its elements stand where they belong. */
const routePause = 160

type Spotlight = {
  readonly step: TourStep
  readonly rect: SpotRect | null
  /** The search has ended, with or without a target. */
  readonly ready: boolean
}

/** Finds the element of a step on its screen and follows it for as long as the step is shown. */
export function useSpotlight(step: TourStep, goTo: (route: string) => boolean): Spotlight {
  const [spot, setSpot] = useState<Spotlight>({ step, rect: null, ready: false })
  const open = useEffectEvent(goTo)

  useEffect(() => {
    const hasMoved = open(step.route)
    const began = Date.now()
    let target: Element | null = null
    let timer = window.setTimeout(look, hasMoved ? routePause : 0)

    function look() {
      const found = document.querySelector(tourTargetSelector(step.target))
      if (found && visibleRect(found)) {
        target = found
        found.scrollIntoView({ block: 'nearest', inline: 'nearest' })
        setSpot({ step, rect: visibleRect(found), ready: true })
      } else if (Date.now() - began > targetWaitLimit) setSpot({ step, rect: null, ready: true })
      else timer = window.setTimeout(look, searchPause)
    }

    const follow = () => {
      if (!target) return
      if (!target.isConnected) target = null
      const rect = target && visibleRect(target)
      setSpot((shown) => (sameRect(shown.rect, rect) ? shown : { ...shown, rect }))
    }
    const following = window.setInterval(follow, followPause)
    window.addEventListener('resize', follow)
    window.addEventListener('scroll', follow, true)
    return () => {
      window.clearTimeout(timer)
      window.clearInterval(following)
      window.removeEventListener('resize', follow)
      window.removeEventListener('scroll', follow, true)
    }
  }, [step])

  return spot.step === step ? spot : { step, rect: null, ready: false }
}
