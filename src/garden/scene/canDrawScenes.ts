/** Whether this PC has a graphics chip, or a stand-in for one, that draws 3D scenes. */
export function canDrawScenes(): boolean {
  const context = document.createElement('canvas').getContext('webgl2')
  // Browsers allow only a few at a time.
  context?.getExtension('WEBGL_lose_context')?.loseContext()
  return context !== null
}
