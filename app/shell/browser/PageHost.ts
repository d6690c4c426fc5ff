import type { CDPSession } from 'puppeteer-core'
import { receiveName, sendName, type PageMessage, type ShellMessage } from '../pagePort.ts'
import { LongLists } from './LongLists.ts'
import type { WindowOptions } from '../Shell.ts'
import { readPageFile, withData } from './pageFiles.ts'

export type PageSource = {
  /** Where the pages live, without a slash at the end. */
  readonly origin: string
  /** The folder that the origin's files come from; null when a server answers for them. */
  readonly folder: string | null
  /** Runs before the page's own scripts. */
  readonly preload: string
}

type Owner = {
  onMessage(message: PageMessage, answer: (message: ShellMessage) => void): void
  onReady(): void
  readonly given: WindowOptions['given']
}

/** How long after its load a page counts as drawn when it has nothing to draw. */
const EMPTY_PAGE_MS = 3000

/** One page of ours in one browser target: its files, its bridge and its messages. */
export class PageHost {
  private topContext: number | null = null
  private ready = false
  private readonly lists = new LongLists()

  constructor(
    private readonly session: CDPSession,
    private readonly source: PageSource,
    private readonly owner: Owner,
  ) {}

  async open(query: Readonly<Record<string, string>> = {}, title?: string): Promise<void> {
    const { session, source } = this
    // A target bears the id of its top frame. Asking for the frame itself waits until the empty page's process is up.
    const { targetInfo } = await session.send('Target.getTargetInfo')
    const topFrame = targetInfo.targetId

    session.on('Runtime.executionContextCreated', ({ context }) => {
      const frame = context.auxData as { frameId?: string; isDefault?: boolean } | undefined
      if (frame?.frameId === topFrame && frame.isDefault && context.origin === source.origin)
        this.topContext = context.id
    })
    session.on('Runtime.executionContextDestroyed', ({ executionContextId }) => {
      if (executionContextId !== this.topContext) return
      this.topContext = null
      this.lists.clear()
    })
    session.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
      // Frames inside the page see the same function; only the page itself is heard.
      if (name !== sendName || executionContextId !== this.topContext) return
      this.owner.onMessage(JSON.parse(payload) as PageMessage, (message) =>
        this.deliver(this.lists.keep(message, source.origin), executionContextId),
      )
    })
    session.on('Page.lifecycleEvent', ({ name, frameId }) => {
      if (frameId !== topFrame || this.topContext === null) return
      if (name === 'firstContentfulPaint') this.markReady()
      if (name === 'load') setTimeout(() => this.markReady(), EMPTY_PAGE_MS)
    })

    const address = new URL('/index.html', source.origin)
    for (const [name, value] of Object.entries(query)) address.searchParams.set(name, value)
    const rename = `addEventListener('DOMContentLoaded', () => { document.title = ${JSON.stringify(title)} })`

    // The empty page's process answers most of these, and only once it has started. The new page's process starts
    // meanwhile, and its document is held back until all of it is in place.
    const prepared = Promise.all([
      session.send('Page.enable'),
      session.send('Page.setLifecycleEventsEnabled', { enabled: true }),
      session.send('Runtime.enable'),
      session.send('Runtime.addBinding', { name: sendName }),
      session.send('Page.addScriptToEvaluateOnNewDocument', { source: source.preload }),
      title !== undefined && session.send('Page.addScriptToEvaluateOnNewDocument', { source: rename }),
      session.send('Fetch.enable', {
        patterns: [
          { urlPattern: `${source.origin}/${source.folder ? '' : 'answers/'}*` },
          { urlPattern: '*', resourceType: 'Document' as const },
        ],
      }),
    ])
    session.on('Fetch.requestPaused', (event) => {
      const isWholePage = event.resourceType === 'Document' && event.frameId === topFrame
      void prepared
        .then(() =>
          this.answerRequest(event.requestId, event.request.url, event.request.headers, { isWholePage }),
        )
        .catch(() => {})
    })
    await Promise.all([prepared, session.send('Page.navigate', { url: address.href })])
  }

  send(channel: string, payload: unknown): void {
    if (this.topContext !== null) this.deliver({ kind: 'event', channel, payload }, this.topContext)
  }

  private markReady(): void {
    if (this.ready) return
    this.ready = true
    this.owner.onReady()
  }

  private deliver(message: ShellMessage, executionContextId: number): void {
    this.session
      .send('Runtime.callFunctionOn', {
        executionContextId,
        functionDeclaration: `function (text) { globalThis.${receiveName}?.(text) }`,
        // An argument is compiled as a script: for thousands of rows, one long text is many times faster.
        arguments: [{ value: JSON.stringify(message) }],
        silent: true,
      })
      // The page was reloaded or closed meanwhile.
      .catch(() => {})
  }

  private async answerRequest(
    requestId: string,
    address: string,
    requestHeaders: Readonly<Record<string, string>>,
    { isWholePage }: { readonly isWholePage: boolean },
  ): Promise<void> {
    const { session, source } = this
    const list = this.lists.take(address)
    if (list !== undefined) {
      const body = Buffer.from(list).toString('base64')
      const responseHeaders = [{ name: 'Cache-Control', value: 'no-store' }]
      await session.send('Fetch.fulfillRequest', { requestId, responseCode: 200, responseHeaders, body })
      return
    }
    const isOurs = address.startsWith(`${source.origin}/`)
    if (!isOurs && isWholePage) {
      await session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
    } else if (!isOurs || !source.folder) {
      await session.send('Fetch.continueRequest', { requestId })
    } else {
      const file = await readPageFile(source.folder, address, requestHeaders.Range ?? requestHeaders.range)
      const { given } = this.owner
      const body = given && isWholePage ? withData(file.body, given.id, given.read()) : file.body
      await session.send('Fetch.fulfillRequest', {
        requestId,
        responseCode: file.status,
        responseHeaders: Object.entries(file.headers).map(([name, value]) => ({ name, value })),
        body: body.toString('base64'),
      })
    }
  }
}
