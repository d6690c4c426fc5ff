import type { Bounds } from '../Shell.ts'

export type PlacementEvents = {
  onMinimized(): void
  onRestored(): void
  onMoved(bounds: Bounds): void
  onBlurred(): void
}

/** Where and how one window stands on the desktop. */
export type Placement = {
  bounds(): Promise<Bounds>
  setBounds(bounds: Partial<Bounds>): Promise<void>
  show(focus: boolean): Promise<void>
  hide(): Promise<void>
  minimize(): Promise<void>
  restore(): Promise<void>
  maximize(wanted: boolean): Promise<void>
  isMaximized(): Promise<boolean>
  setAlwaysOnTop(onTop: boolean): Promise<void>
  release(): void
}
