/** One entry of the stack; only its identity counts. */
export type LayerToken = { readonly layer: symbol }

/** Everything that covers the window, lowest first. Only the last one answers Escape and Tab. */
export const dialogLayers: LayerToken[] = []

export function pushLayer(): LayerToken {
  const token = { layer: Symbol('layer') }
  dialogLayers.push(token)
  return token
}

export function removeLayer(token: LayerToken): void {
  const index = dialogLayers.indexOf(token)
  if (index >= 0) dialogLayers.splice(index, 1)
}

export const topLayer = (): LayerToken | undefined => dialogLayers.at(-1)

/** Whether something has opened over what these were the layers of. */
export function isCovered(layers: readonly LayerToken[]): boolean {
  const top = topLayer()
  return top !== undefined && !layers.includes(top)
}

let scrollLocks = 0
let savedOverflow = ''

export function lockBodyScroll(): void {
  if (scrollLocks === 0) {
    savedOverflow = document.body.style.overflow
    document.body.style.overflow = 'hidden'
  }
  scrollLocks += 1
}

export function unlockBodyScroll(): void {
  if (scrollLocks === 0) return
  scrollLocks -= 1
  if (scrollLocks === 0) document.body.style.overflow = savedOverflow
}
