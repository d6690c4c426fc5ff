import { parseAccelerator } from './accelerator.ts'
import type { XConnection } from './XConnection.ts'

/** Caps lock and num lock are modifiers too: the combination is taken with and without them. */
const locks = [0, 2, 16, 18]
const modifierMask = 1 | 4 | 8 | 64

type Held = { readonly keycode: number; readonly modifiers: number; readonly action: () => void }

export class Hotkeys {
  private held: Held[] = []

  constructor(private readonly x: XConnection) {
    x.onEvent((event) => {
      if (event.name !== 'KeyPress') return
      const modifiers = (event.buttons ?? 0) & modifierMask
      this.held.find((key) => key.keycode === event.keycode && key.modifiers === modifiers)?.action()
    })
  }

  async register(text: string, action: () => void): Promise<boolean> {
    const accelerator = parseAccelerator(text)
    const keycode = accelerator && (await this.x.keycodeOf(accelerator.keysym))
    if (!accelerator || !keycode) return false
    const { modifiers } = accelerator
    const grabbed = await Promise.all(locks.map((lock) => this.x.grabKey(keycode, modifiers | lock)))
    if (!grabbed.every(Boolean)) {
      grabbed.forEach((own, index) => own && this.x.releaseKey(keycode, modifiers | locks[index]!))
      return false
    }
    this.held.push({ keycode, modifiers, action })
    return true
  }

  releaseAll(): void {
    for (const { keycode, modifiers } of this.held)
      for (const lock of locks) this.x.releaseKey(keycode, modifiers | lock)
    this.held = []
  }
}
