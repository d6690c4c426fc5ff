import { EventEmitter } from 'node:events'
import type { CDPSession } from 'puppeteer-core'
import type { PageMessage, ShellMessage } from '../pagePort.ts'
import type { AppWindow, Bounds, WindowEvents, WindowOptions } from '../Shell.ts'
import { PageHost, type PageSource } from './PageHost.ts'
import type { Placement, PlacementEvents } from './Placement.ts'

export type OpenedTarget = {
  readonly session: CDPSession
  place(events: PlacementEvents): Promise<Placement>
}

type Hears = (sender: BrowserWindow, message: PageMessage, answer: (message: ShellMessage) => void) => void

export class BrowserWindow implements AppWindow {
  minimized = false
  visible = false
  closed = false
  private readonly emitter = new EventEmitter<WindowEvents>()
  private readonly opened: Promise<{ session: CDPSession; placement: Placement }>
  private page: PageHost | null = null

  constructor(options: WindowOptions, target: Promise<OpenedTarget>, source: PageSource, hears: Hears) {
    this.opened = target.then(async ({ session, place }) => {
      const placement = await place(this.placementEvents())
      this.page = new PageHost(session, source, {
        onMessage: (message, answer) => hears(this, message, answer),
        onReady: () => this.emitter.emit('ready'),
      })
      await this.page.open(options.query)
      return { session, placement }
    })
    this.opened.catch((error: unknown) => {
      if (!this.closed) console.error(`Could not open the window "${options.title}":`, error)
    })
  }

  on<Name extends keyof WindowEvents>(name: Name, listener: (...payload: WindowEvents[Name]) => void): void {
    this.emitter.on(name, listener as never)
  }

  send(channel: string, payload?: unknown): void {
    this.page?.send(channel, payload)
  }

  bounds(): Promise<Bounds> {
    return this.place((placement) => placement.bounds())
  }

  setBounds(bounds: Partial<Bounds>): Promise<void> {
    return this.place((placement) => placement.setBounds(bounds))
  }

  async show(focus = true): Promise<void> {
    this.visible = true
    await this.place((placement) => placement.show(focus))
  }

  async hide(): Promise<void> {
    if (!this.visible) return
    this.visible = false
    await this.place((placement) => placement.hide())
    this.emitter.emit('hidden')
  }

  focus(): Promise<void> {
    return this.show(true)
  }

  minimize(): Promise<void> {
    return this.place((placement) => placement.minimize())
  }

  restore(): Promise<void> {
    return this.place((placement) => placement.restore())
  }

  maximize(): Promise<void> {
    return this.place((placement) => placement.maximize(true))
  }

  toggleMaximized(): Promise<void> {
    return this.place(async (placement) => placement.maximize(!(await placement.isMaximized())))
  }

  setAlwaysOnTop(onTop: boolean): Promise<void> {
    return this.place((placement) => placement.setAlwaysOnTop(onTop))
  }

  async close(): Promise<void> {
    if (this.closed) return
    const { session } = await this.opened
    await session.send('Page.close').catch(() => {})
  }

  /** The browser says that the window is gone. */
  forget(): void {
    if (this.closed) return
    this.closed = true
    this.visible = false
    void this.opened.then(({ placement }) => placement.release()).catch(() => {})
    this.emitter.emit('closed')
  }

  private async place<T>(act: (placement: Placement) => Promise<T>): Promise<T> {
    return act((await this.opened).placement)
  }

  private placementEvents(): PlacementEvents {
    return {
      onMinimized: () => {
        this.minimized = true
        this.emitter.emit('minimized')
      },
      onRestored: () => {
        this.minimized = false
        this.emitter.emit('restored')
      },
      onMoved: (bounds) => this.emitter.emit('moved', bounds),
      onBlurred: () => {
        if (this.visible) this.emitter.emit('blurred')
      },
    }
  }
}
