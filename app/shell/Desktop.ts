import type { CDPSession } from 'puppeteer-core'
import type { Placement, PlacementEvents } from './browser/Placement.ts'
import type { Bounds, OpenRequest, SaveRequest, Shell, WindowOptions } from './Shell.ts'

export type DesktopStart = {
  readonly assets: string
  /** Program and arguments that open the built application; null in a development run. */
  readonly command: readonly string[] | null
}

export type OpenedWindow = {
  readonly session: CDPSession
  /** Stands in the window's title until its page has loaded. */
  readonly mark: string
}

type Services = Pick<
  Shell,
  | 'showNotice'
  | 'createTray'
  | 'registerHotkey'
  | 'releaseHotkeys'
  | 'hotkeyCommand'
  | 'floats'
  | 'launchAtLogin'
  | 'secrets'
>

/** What the operating system gives beside the browser. Each system has a folder with its own. */
export type Desktop = Services & {
  /** Takes charge of a window that the browser has just opened. */
  place(opened: OpenedWindow, options: WindowOptions, events: PlacementEvents): Promise<Placement>
  /** Null where only a page can tell. */
  workArea(near: 'primary' | 'pointer'): Promise<Bounds | null>
  askOpenPath(request: OpenRequest): Promise<string | null>
  askSavePath(request: SaveRequest): Promise<string | null>
  /** The program that opens an address or a folder with whatever the user has for it. */
  readonly opener: string
  close(): void
}
