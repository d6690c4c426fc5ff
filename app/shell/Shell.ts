/**
 * What the application asks of a desktop. The rest of the main process knows only these names, so that another kind of
 * shell can take the place of the one that drives the machine's browser.
 */
export type Shell = {
  readonly userData: string
  readonly messages: MessageHub
  createWindow(options: WindowOptions): AppWindow
  openDialog(parent: AppWindow | null, request: OpenRequest): Promise<string | null>
  saveDialog(parent: AppWindow | null, request: SaveRequest): Promise<string | null>
  /** Opens a web or mail address with the system's own program; any other kind of address is refused. */
  openAddress(address: string): Promise<boolean>
  /** Opens a folder in the file browser. Answers what went wrong, or an empty text. */
  openFolder(path: string): Promise<string>
  showNotice(notice: Notice, onClick: () => void): void
  createTray(options: TrayOptions): void
  /** False when the text is no key combination or another program holds it. */
  registerHotkey(accelerator: string, action: () => void): Promise<boolean>
  releaseHotkeys(): Promise<void>
  /** What the user can bind in the desktop's own keyboard settings, where it lets no program hold a hotkey. */
  readonly hotkeyCommand: string | null
  /** Whether a window can be kept on top of those of other programs. */
  readonly floats: boolean
  /** The part of the screen that no panel covers. */
  workArea(near: 'primary' | 'pointer'): Promise<Bounds>
  printToPdf(html: string): Promise<Uint8Array>
  readonly launchAtLogin: LaunchAtLoginControl
  /**
   * The system's own encryption for small secrets at rest, or null where it has none: such secrets then stay in memory.
   * May wait for the user to unlock the keyring, so nothing on the way to the first window waits for it.
   */
  secrets(): Promise<SecretBox | null>
  /**
   * What the pages remove from their storage in this run stands in no file once the program has ended. What they have
   * stored so far is on the disk when it resolves.
   */
  forgetRemovedValues(): Promise<void>
  /** False when this PC surely has no network. */
  isOnline(): boolean
  /** The user has asked the desktop for the application, as in the Dock of a Mac. */
  onActivate(listener: () => void): void
  /** Runs the listener once the browser is gone, whether it was closed or crashed. */
  onExit(listener: (crashed: boolean) => void): void
  /** False when a window stays, as in `close`. */
  quit(): Promise<boolean>
}

export type Bounds = {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

export type WindowOptions = {
  readonly width: number
  readonly height: number
  readonly x?: number
  readonly y?: number
  /** The page's own title when left out. */
  readonly title?: string
  readonly backgroundColor: string
  readonly frame: boolean
  readonly resizable: boolean
  readonly taskbar: boolean
  readonly alwaysOnTop: boolean
  readonly query?: Readonly<Record<string, string>>
  /** What the page finds in its document, as JSON in the element of that id. Read anew for every load. */
  readonly given?: { readonly id: string; readonly read: () => unknown }
}

export type WindowEvents = {
  /** The page has drawn for the first time; the window is still out of sight. */
  ready: []
  minimized: []
  hidden: []
  restored: []
  moved: [Bounds]
  blurred: []
  /** The user asked to close the window. */
  closing: []
  /** It does not close after all. */
  stayed: []
  closed: []
}

export type AppWindow = {
  on<Name extends keyof WindowEvents>(name: Name, listener: (...payload: WindowEvents[Name]) => void): void
  /** Sends an event to the window's page. */
  send(channel: string, payload?: unknown): void
  readonly minimized: boolean
  readonly visible: boolean
  readonly closed: boolean
  bounds(): Promise<Bounds>
  setBounds(bounds: Partial<Bounds>): Promise<void>
  show(focus?: boolean): Promise<void>
  hide(): Promise<void>
  focus(): Promise<void>
  minimize(): Promise<void>
  /** Back from minimised, as large as it was. */
  restore(): Promise<void>
  maximize(): Promise<void>
  toggleMaximized(): Promise<void>
  setAlwaysOnTop(onTop: boolean): Promise<void>
  /** False when the page holds words that could not be saved: the window then stays, and the page asks the user. */
  close(): Promise<boolean>
}

export type Handler = (sender: AppWindow, ...payload: never[]) => unknown

/** Requests and one-way messages of the pages. Only the top frame of an application window on our own page is heard. */
export type MessageHub = {
  readonly handle: (channel: string, handler: Handler) => void
}

export type FileFilter = { readonly name: string; readonly extensions: readonly string[] }
export type OpenRequest = { readonly folder: string; readonly filters: readonly FileFilter[] }
export type SaveRequest = { readonly defaultPath: string; readonly filters: readonly FileFilter[] }

export type Notice = { readonly title: string; readonly body: string }

export type TrayOptions = {
  readonly tooltip: string
  readonly entries: readonly { readonly label: string; readonly action: () => void }[]
}

export type LaunchAtLoginControl = {
  readonly supported: boolean
  /** Asks the system, where the user may have changed it. */
  enabled(): Promise<boolean>
  set(wanted: boolean): Promise<void>
}

/** Keeps small secrets unreadable to other users and to anyone who copies the data folder. */
export type SecretBox = {
  encrypt(text: string): Buffer
  /** Throws for what this user did not seal on this PC. */
  decrypt(sealed: Buffer): string
}
