import type { XEvent } from 'x11'
import type { Placement, PlacementEvents } from '../../browser/Placement.ts'
import type { Bounds, WindowOptions } from '../../Shell.ts'
import { findWorkArea } from './workArea.ts'
import type { XConnection } from './XConnection.ts'

const managedState = { normal: 1, iconic: 3 }

/** Bits of the motif hints: which frame functions a window of fixed size keeps (move, close). */
const fixedFunctions = 4 | 32

/** Bits of the size hints: the place and the size are the user's wish, so the manager keeps them. */
const wishedPlace = 1 | 2
const fixedSize = 16 | 32

const maximizedAtoms = ['_NET_WM_STATE_MAXIMIZED_VERT', '_NET_WM_STATE_MAXIMIZED_HORZ']

/** One of the browser's windows under the rules that window managers of the X11 desktop share. */
export class XPlacement implements Placement {
  private mapped = true
  private maximized = false
  private onTop: boolean
  private minimized = false
  private active = false
  private last: Bounds
  private stopListening = () => {}

  private constructor(
    private readonly x: XConnection,
    private readonly window: number,
    private readonly options: WindowOptions,
    private readonly events: PlacementEvents,
    private readonly icon: Buffer,
    place: { readonly x: number; readonly y: number },
  ) {
    this.onTop = options.alwaysOnTop
    this.last = { ...place, width: options.width, height: options.height }
  }

  /** Takes charge of a window that the browser has just opened; it leaves the screen until it is shown. */
  static async take(
    x: XConnection,
    window: number,
    options: WindowOptions,
    events: PlacementEvents,
    icon: Buffer,
  ): Promise<XPlacement> {
    const area = await findWorkArea(x, 'primary')
    const middle = (start: number, room: number, size: number) =>
      start + Math.max(0, Math.round((room - size) / 2))
    const placement = new XPlacement(x, window, options, events, icon, {
      x: options.x ?? middle(area.x, area.width, options.width),
      y: options.y ?? middle(area.y, area.height, options.height),
    })
    placement.stopListening = x.onEvent((event) => void placement.hear(event).catch(() => {}))
    x.watch(window)
    await placement.hide()
    const decorated = options.frame ? 1 : 0
    await x.setNumbers(window, '_MOTIF_WM_HINTS', '_MOTIF_WM_HINTS', [
      options.resizable ? 2 : 3,
      options.resizable ? 0 : fixedFunctions,
      decorated,
      0,
      0,
    ])
    await x.setText(window, 'WM_CLASS', 'STRING', 'pellmora\0Pellmora\0')
    x.setBackground(window, Number.parseInt(options.backgroundColor.slice(1), 16))
    await placement.keepIcon()
    await placement.wishFor(placement.last)
    return placement
  }

  bounds(): Promise<Bounds> {
    return this.x.bounds(this.window)
  }

  async setBounds(bounds: Partial<Bounds>): Promise<void> {
    this.last = { ...this.last, ...bounds }
    if (!this.mapped) await this.wishFor(this.last)
    this.x.configure(this.window, bounds)
  }

  async show(focus: boolean): Promise<void> {
    if (!this.mapped || this.minimized) {
      // A manager gives no focus to a window whose last use by the user was "never".
      await this.x.setNumbers(this.window, '_NET_WM_USER_TIME', 'CARDINAL', focus ? [] : [0])
      if (!this.mapped) await this.writeState()
      this.mapped = true
      this.x.map(this.window)
    }
    if (focus) await this.x.tellManager(this.window, '_NET_ACTIVE_WINDOW', [2, 0, 0])
  }

  async hide(): Promise<void> {
    if (!this.mapped) return
    this.mapped = false
    this.active = false
    this.x.withdraw(this.window)
  }

  async minimize(): Promise<void> {
    await this.x.tellManager(this.window, 'WM_CHANGE_STATE', [managedState.iconic])
  }

  async restore(): Promise<void> {
    if (this.mapped) this.x.map(this.window)
  }

  async maximize(wanted: boolean): Promise<void> {
    this.maximized = wanted
    if (this.mapped) await this.changeState(wanted, maximizedAtoms)
  }

  async isMaximized(): Promise<boolean> {
    if (!this.mapped) return this.maximized
    const state = await this.x.numbers(this.window, '_NET_WM_STATE')
    return state.includes(await this.x.atom(maximizedAtoms[0]!))
  }

  async setAlwaysOnTop(onTop: boolean): Promise<void> {
    this.onTop = onTop
    if (this.mapped) await this.changeState(onTop, ['_NET_WM_STATE_ABOVE'])
  }

  release(): void {
    this.stopListening()
  }

  private async changeState(wanted: boolean, names: readonly string[]): Promise<void> {
    const atoms = await Promise.all(names.map((name) => this.x.atom(name)))
    await this.x.tellManager(this.window, '_NET_WM_STATE', [wanted ? 1 : 0, atoms[0]!, atoms[1] ?? 0, 2])
  }

  /** A manager reads the state when the window appears, and forgets it when the window is withdrawn. */
  private async writeState(): Promise<void> {
    const names = [
      ...(this.maximized ? maximizedAtoms : []),
      ...(this.onTop ? ['_NET_WM_STATE_ABOVE'] : []),
      ...(this.options.taskbar ? [] : ['_NET_WM_STATE_SKIP_TASKBAR', '_NET_WM_STATE_SKIP_PAGER']),
    ]
    const atoms = await Promise.all(names.map((name) => this.x.atom(name)))
    await this.x.setNumbers(this.window, '_NET_WM_STATE', 'ATOM', atoms)
  }

  private async wishFor({ x, y, width, height }: Bounds): Promise<void> {
    const size = this.options.resizable ? [0, 0, 0, 0] : [width, height, width, height]
    const flags = wishedPlace | (this.options.resizable ? 0 : fixedSize)
    const rest = Array<number>(9).fill(0)
    await this.x.setNumbers(this.window, 'WM_NORMAL_HINTS', 'WM_SIZE_HINTS', [
      flags,
      x,
      y,
      width,
      height,
      ...size,
      ...rest,
    ])
    this.x.configure(this.window, { x, y, width, height })
  }

  /** The browser gives its windows the page's icon in 16 pixels, which taskbars blow up. */
  private async keepIcon(): Promise<void> {
    const [size] = await this.x.numbers(this.window, '_NET_WM_ICON')
    if (size === this.icon.readUInt32LE(0)) return
    await this.x.setBytes(this.window, '_NET_WM_ICON', 'CARDINAL', 32, this.icon)
  }

  private async hear(event: XEvent): Promise<void> {
    const { x, window } = this
    if (event.name === 'PropertyNotify' && event.wid === x.root) {
      if (event.atom !== (await x.atom('_NET_ACTIVE_WINDOW'))) return
      const active = (await x.numbers(x.root, '_NET_ACTIVE_WINDOW'))[0] === window
      const left = this.active && !active
      this.active = active
      if (left && this.mapped) this.events.onBlurred()
    } else if (event.name === 'PropertyNotify' && event.wid === window) {
      if (event.atom === (await x.atom('_NET_WM_ICON'))) await this.keepIcon()
      if (event.atom !== (await x.atom('WM_STATE'))) return
      const state = (await x.numbers(window, 'WM_STATE'))[0]
      const minimized = state === managedState.iconic
      if (minimized === this.minimized || (!minimized && state !== managedState.normal)) return
      this.minimized = minimized
      if (minimized) this.events.onMinimized()
      else this.events.onRestored()
    } else if (event.name === 'ConfigureNotify' && event.wid === window && this.mapped && !this.minimized) {
      const now = await x.bounds(window)
      const moved = now.x !== this.last.x || now.y !== this.last.y
      this.last = now
      if (moved) this.events.onMoved(now)
    }
  }
}

const FIND_WAIT_MS = 5000
const MANAGER_WAIT_MS = 1000

/** The window whose title bears the mark; the browser opens it some moments after its page exists. Null without a window manager. */
export async function findWindow(x: XConnection, mark: string): Promise<number | null> {
  const start = Date.now()
  while (Date.now() - start < FIND_WAIT_MS) {
    const managed = (await x.numbers(x.root, '_NET_SUPPORTING_WM_CHECK')).length > 0
    if (!managed && Date.now() - start > MANAGER_WAIT_MS) return null
    for (const window of await x.numbers(x.root, '_NET_CLIENT_LIST')) {
      const title = await x.text(window, '_NET_WM_NAME').catch(() => '')
      if (title.includes(mark)) return window
    }
    await new Promise((resolve) => setTimeout(resolve, 10))
  }
  return null
}
