const signs = ['pointerdown', 'keydown', 'mousemove', 'wheel'] as const

/** Hears that somebody is at this window, with every movement of the mouse. Answers how to stop. */
export function onSignOfLife(listener: () => void): () => void {
  for (const sign of signs) window.addEventListener(sign, listener, { capture: true, passive: true })
  return () => {
    for (const sign of signs) window.removeEventListener(sign, listener, { capture: true })
  }
}
