import { EventEmitter } from 'node:events'
import { setTimeout as pause } from 'node:timers/promises'
import type { CDPSession } from 'puppeteer-core'
import { closeEvent } from '@bridge/closing.ts'
import { guardChannels } from '../pageGuard.ts'
import type { PageMessage, ShellMessage } from '../pagePort.ts'
import type { AppWindow, Bounds, WindowEvents, WindowOptions } from '../Shell.ts'
import { PageHost, type PageSource } from './PageHost.ts'
import type { Placement, PlacementEvents } from './Placement.ts'

export type OpenedTarget = {
  readonly session: CDPSession
  place(events: PlacementEvents): Promise<Placement>
}

type Hears = (
  sender: BrowserWindow,
  message: PageMessage,
  answer: (message: ShellMessage) => void,
) => Promise<void>

/** A closing page has this long to save what was typed, and is done when it has asked for nothing for a while. */
const CLOSE_GRACE_MS = 3000
const QUIET_MS = 350

export class BrowserWindow implements AppWindow {
  minimized = false
  visible = false
  closed = false
  private readonly emitter = new EventEmitter<WindowEvents>()
  private readonly opened: Promise<{ session: CDPSession; placement: Placement }>
  private page: PageHost | null = null
  private closing: Promise<boolean> | null = null
  private unanswered = 0
  private heard = 0

  constructor(
    private readonly options: WindowOptions,
    target: Promise<OpenedTarget>,
    source: PageSource,
    hears: Hears,
  ) {
    this.opened = target.then(async ({ session, place }) => {
      const placement = await place(this.placementEvents())
      this.page = new PageHost(session, source, {
        onMessage: (message, answer) => {
          this.unanswered++
          this.heard++
          void hears(this, message, answer).finally(() => this.unanswered--)
        },
        onReady: () => this.emitter.emit('ready'),
        given: options.given,
      })
      session.on('Page.javascriptDialogOpening', ({ type }) => {
        // Only a page that was typed or clicked into asks before it goes; it stays until it had its time.
        if (type !== 'beforeunload') return
        void session.send('Page.handleJavaScriptDialog', { accept: this.closing !== null }).catch(() => {})
        void this.close()
      })
      session.on('Inspector.targetCrashed', () => void session.send('Page.reload').catch(() => {}))
      const color = Number.parseInt(options.backgroundColor.slice(1), 16)
      await Promise.all([
        session.send('Emulation.setDefaultBackgroundColorOverride', {
          color: { r: color >> 16, g: (color >> 8) & 255, b: color & 255 },
        }),
        this.page.open(options.query, options.title),
      ])
      return { session, placement }
    })
    this.opened.catch((error: unknown) => {
      if (!this.closed) console.error(`Could not open the window "${options.title ?? 'Pellmora'}":`, error)
    })
  }

  on<Name extends keyof WindowEvents>(name: Name, listener: (...payload: WindowEvents[Name]) => void): void {
    this.emitter.on(name, listener as never)
  }

  send(channel: string, payload?: unknown): void {
    this.page?.send(channel, payload)
  }

  async bounds(): Promise<Bounds> {
    const { x = 0, y = 0, width, height } = this.options
    let bounds: Bounds = { x, y, width, height }
    await this.place(async (placement) => {
      bounds = await placement.bounds()
    })
    return bounds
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

  close(): Promise<boolean> {
    this.closing ??= this.closeInOrder().catch((error: unknown) => {
      if (!this.closed)
        console.error(`Could not close the window "${this.options.title ?? 'Pellmora'}":`, error)
      return true
    })
    return this.closing
  }

  /** The browser says that the window is gone. */
  forget(): void {
    if (this.closed) return
    this.closed = true
    this.visible = false
    void this.opened.then(({ placement }) => placement.release()).catch(() => {})
    this.emitter.emit('closed')
  }

  private async closeInOrder(): Promise<boolean> {
    if (this.closed) return true
    const { session, placement } = await this.opened
    this.visible = false
    await placement.hide()
    this.emitter.emit('closing')
    await Promise.race([this.settled(session), pause(CLOSE_GRACE_MS)])
    if (this.closed) return true
    if (await this.isHeld(session)) {
      this.closing = null
      this.emitter.emit('stayed')
      await this.show()
      return false
    }
    this.send(guardChannels.closeNow)
    await session.send('Page.close').catch(() => {})
    return true
  }

  private async isHeld(session: CDPSession): Promise<boolean> {
    const expression = `!dispatchEvent(new Event('${closeEvent}', { cancelable: true }))`
    const asked = session.send('Runtime.evaluate', { expression, returnByValue: true }).catch(() => null)
    // A page that has hung cannot answer.
    const answer = await Promise.race([asked, pause(CLOSE_GRACE_MS, null)])
    return answer?.result.value === true
  }

  /** The page's own clock measures the quiet: on a busy machine it may not have got to its work yet. */
  private async settled(session: CDPSession): Promise<void> {
    const quiet = { expression: `new Promise((end) => setTimeout(end, ${QUIET_MS}))`, awaitPromise: true }
    let before: number
    do {
      before = this.heard
      const answered = await session.send('Runtime.evaluate', quiet).catch(() => null)
      if (!answered) return
    } while (!this.closed && (this.unanswered > 0 || this.heard !== before))
  }

  /** A window can close at any moment; what it was about to do is then of no interest. */
  private async place(change: (placement: Placement) => Promise<void>): Promise<void> {
    try {
      await change((await this.opened).placement)
    } catch (error) {
      if (!this.closed)
        console.warn('A window did not do as told:', error instanceof Error ? error.message : error)
    }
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
