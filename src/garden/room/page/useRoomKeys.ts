import { arrowSteps } from '@/garden/model/steps.ts'
import { useGameKeys } from '@/garden/shell/useGameKeys.ts'
import type { RoomPlay } from './roomPlay.ts'

/** Enter and the arrows belong to a button or tab that has the focus. */
const isControl = (target: EventTarget | null) =>
  target instanceof Element && target.closest('button, a, [role="tab"]') !== null

/** Answers whether the key meant something. */
function act(play: RoomPlay, { key, target }: KeyboardEvent): boolean {
  const { placing, selectedId } = play.state.getState()
  if (key === 'r' || key === 'R') play.turn()
  else if (key === 'Escape' && (placing || selectedId)) play.stop()
  else if (placing) {
    const step = arrowSteps[key]
    if (isControl(target) || (key !== 'Enter' && !step)) return false
    if (step) play.step(step)
    else play.place()
  } else if (selectedId && (key === 'Delete' || key === 'Backspace')) play.putAway()
  else return false
  return true
}

export const useRoomKeys = (play: RoomPlay): void => useGameKeys((event) => act(play, event))
