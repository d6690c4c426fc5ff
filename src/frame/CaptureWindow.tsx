export function CaptureWindow() {
  return null
}
