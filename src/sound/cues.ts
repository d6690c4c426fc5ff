import type { CueCategory, CueName } from './cueTables.ts'

export { cueCategories, defaultSoundCategories } from './cueTables.ts'
export type { CueCategory, CueName } from './cueTables.ts'

/** What the cue gate reads of the settings object. */
export type CueSettings = {
  readonly soundEnabled?: boolean
  readonly soundVolume?: number
  readonly soundCategories?: Readonly<Partial<Record<CueCategory, boolean>>>
  readonly notifications?: {
    readonly quiet?: { readonly enabled: boolean; readonly from: string; readonly to: string }
  }
}

/** True when the cue sounds. Never throws; callers never check settings themselves. */
export function playCue(_name: CueName, _options: { readonly sample?: boolean } = {}): boolean {
  return false
}

/** The settings that the gate reads from now on; nothing makes it read page storage again. */
export function setCueSettings(_settings: CueSettings | null): void {}
