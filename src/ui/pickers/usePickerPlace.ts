import { type CSSProperties, type RefObject, useLayoutEffect, useState } from 'react'
import { windowRoom } from '../menus/placement.ts'
import { type PickerPlace, placePicker } from './pickerPlacement.ts'

/** Drawn out of sight until it has been measured. */
const unplaced: PickerPlace = { left: -9999, top: -9999, centred: false }

/** Keeps the popover beside its trigger while the window or a list around the trigger moves. */
export function usePickerPlace(
  popover: RefObject<HTMLElement | null>,
  trigger: RefObject<HTMLElement | null>,
  enabled: boolean,
  month: number,
): { readonly style: CSSProperties | undefined; readonly centred: boolean } {
  const [place, setPlace] = useState(unplaced)
  useLayoutEffect(() => {
    if (!enabled) return
    const update = (event?: Event) => {
      const box = popover.current
      if (!box || !trigger.current || (event?.target instanceof Node && box.contains(event.target))) return
      const dialog = trigger.current.closest('[role="dialog"]')?.getBoundingClientRect() ?? null
      const size = { width: box.offsetWidth, height: box.offsetHeight }
      setPlace(placePicker(trigger.current.getBoundingClientRect(), size, windowRoom(), dialog))
    }
    update()
    window.addEventListener('resize', update)
    window.addEventListener('scroll', update, true)
    return () => {
      window.removeEventListener('resize', update)
      window.removeEventListener('scroll', update, true)
    }
  }, [popover, trigger, enabled, month])
  return { style: enabled ? { left: place.left, top: place.top } : undefined, centred: place.centred }
}
