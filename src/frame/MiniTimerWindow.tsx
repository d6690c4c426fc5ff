export function MiniTimerWindow() {
  return null
}
