import { useEffect } from 'react'
import { dialogLayers } from '@/ui/dialogs/dialogLayers.ts'
import { isTypingTarget } from '@/ui/page/typingTarget.ts'
import type { Step } from '../roomPlacement.ts'
import type { RoomPlay } from './roomPlay.ts'

const steps: Readonly<Partial<Record<string, Step>>> = {
  ArrowLeft: 'left',
  ArrowRight: 'right',
  ArrowUp: 'up',
  ArrowDown: 'down',
}

/** Enter and the arrows belong to a button or tab that has the focus. */
const isControl = (target: EventTarget | null) =>
  target instanceof Element && target.closest('button, a, [role="tab"]') !== null

/** Answers whether the key meant something. */
function act(play: RoomPlay, { key, target }: KeyboardEvent): boolean {
  const { placing, selectedId } = play.state.getState()
  if (key === 'r' || key === 'R') play.turn()
  else if (key === 'Escape' && (placing || selectedId)) play.stop()
  else if (placing) {
    const step = steps[key]
    if (isControl(target) || (key !== 'Enter' && !step)) return false
    if (step) play.step(step)
    else play.place()
  } else if (selectedId && (key === 'Delete' || key === 'Backspace')) play.putAway()
  else return false
  return true
}

export function useRoomKeys(play: RoomPlay): void {
  useEffect(() => {
    const onKey = (event: KeyboardEvent) => {
      if (event.ctrlKey || event.metaKey || event.altKey || dialogLayers.length > 0) return
      if (isTypingTarget(event.target) || isTypingTarget(document.activeElement)) return
      if (act(play, event)) event.preventDefault()
    }
    window.addEventListener('keydown', onKey)
    return () => window.removeEventListener('keydown', onKey)
  }, [play])
}
