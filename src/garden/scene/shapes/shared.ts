type Disposable = { dispose(): void }

const made = new Map<string, Disposable>()

/** One geometry or material for everything that looks the same. Meshes that use one say `dispose={null}`. */
export function shared<T extends Disposable>(name: string, make: () => T): T {
  const known = made.get(name) as T | undefined
  if (known) return known
  const fresh = make()
  made.set(name, fresh)
  return fresh
}

/** Frees the graphics memory and lets go of the renderer that used it; what is still shown is uploaded again. */
export function disposeShared(): void {
  for (const thing of made.values()) thing.dispose()
  made.clear()
}
