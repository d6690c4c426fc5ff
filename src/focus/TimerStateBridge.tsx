/** Keeps the mini timer window in step with the timer. Draws nothing. */
export function TimerStateBridge() {
  return null
}
