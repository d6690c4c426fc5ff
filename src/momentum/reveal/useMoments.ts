import { useEffect, useEffectEvent } from 'react'

export type Moment = readonly [afterMs: number, happen: () => void]

/** Lets things happen one after the other from the first drawing on; what is left when the component goes never does. */
export function useMoments(moments: readonly Moment[]): void {
  const happen = useEffectEvent((index: number) => moments[index]?.[1]())
  const times = moments.map(([afterMs]) => afterMs).join()
  useEffect(() => {
    if (!times) return
    const timers = times.split(',').map((time, index) => setTimeout(() => happen(index), Number(time)))
    return () => timers.forEach(clearTimeout)
  }, [times])
}
