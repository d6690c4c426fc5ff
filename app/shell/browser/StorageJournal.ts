import { readFileSync, rmSync } from 'node:fs'
import type { CDPSession } from 'puppeteer-core'
import { writeWholeFile } from '../../wholeFile.ts'

/** What changed in page storage since the browser last ended in order. Once `cleared`, the values are all there is. */
type Changes = { cleared: boolean; values: Map<string, string | null> }

/** Several changes of one click make one write. */
const WRITE_DELAY_MS = 250
const RETRY_DELAY_MS = 5000

type StorageEvent = {
  readonly storageId: { readonly isLocalStorage: boolean }
  readonly key: string
  readonly newValue?: string | null
}

/**
 * The browser keeps page storage in memory for up to a minute before it writes, and loses that minute when it is killed
 * or the power fails. This file has each change within a moment; the next start hands them back to the first page.
 */
export class StorageJournal {
  private changes: Changes
  private isWritten = true
  /** The browser has what it lost last time; until then only the journal does. */
  private isHandedBack: boolean
  private timer: NodeJS.Timeout | null = null
  private writing: Promise<void> = Promise.resolve()

  /** Keys in `ticking` change all the time: they go along with other changes and cause no write of their own. */
  constructor(
    private readonly path: string,
    private readonly browserFiles: string,
    private readonly ticking: ReadonlySet<string>,
  ) {
    this.changes = readChanges(path)
    if (this.changes.cleared && this.removeBrowserFiles()) this.changes.cleared = false
    this.isHandedBack = !this.changes.cleared && this.changes.values.size === 0
  }

  /**
   * Takes down what the window's pages change. The first window also gets back what the browser lost, before the page's
   * own scripts run and only once: a page that reloads must not fall back to it.
   */
  follow(session: CDPSession, isFirst: boolean): void {
    const change = ({ storageId, key, newValue = null }: StorageEvent) => {
      if (!storageId.isLocalStorage || this.changes.values.get(key) === newValue) return
      this.changes.values.set(key, newValue)
      this.isWritten = false
      if (!this.ticking.has(key)) this.writeIn(WRITE_DELAY_MS)
    }
    session.on('DOMStorage.domStorageItemAdded', change)
    session.on('DOMStorage.domStorageItemUpdated', change)
    session.on('DOMStorage.domStorageItemRemoved', change)
    session.on('DOMStorage.domStorageItemsCleared', ({ storageId }) => {
      if (!storageId.isLocalStorage) return
      this.changes = { cleared: true, values: new Map() }
      this.isWritten = false
      this.writeIn(WRITE_DELAY_MS)
    })
    const isOwed = isFirst && !this.isHandedBack
    if (isOwed)
      session.on('Runtime.executionContextCreated', ({ context }) => {
        if (context.origin.startsWith('http')) this.isHandedBack = true
      })
    void Promise.all([
      session.send('DOMStorage.enable'),
      isOwed && session.send('Page.addScriptToEvaluateOnNewDocument', { source: handBack(this.changes) }),
    ]).catch((error: unknown) => console.error('Page storage is not followed:', error))
  }

  /**
   * The browser's files keep removed values for an unknown time, and cannot go while it runs. From here on the journal
   * holds all of page storage, so they go when it has ended, or before its next start. Once this resolves, all that the
   * page has stored so far is on the disk.
   */
  async takeOver(session: CDPSession, securityOrigin: string): Promise<void> {
    const { entries } = await session.send('DOMStorage.getDOMStorageItems', {
      storageId: { securityOrigin, isLocalStorage: true },
    })
    const values = new Map([...(entries as [string, string][]), ...this.changes.values])
    this.changes = { cleared: true, values }
    this.writing = this.writing.then(() => this.write())
    await this.writing
    if (!this.isWritten) throw new Error('Page storage could not be written to the disk.')
  }

  /** The browser has ended. In order, it has written everything itself; otherwise the journal takes what it still has. */
  async end(inOrder: boolean): Promise<void> {
    if (this.timer) clearTimeout(this.timer)
    await this.writing
    if (inOrder && this.isHandedBack && !this.changes.cleared) return rmSync(this.path, { force: true })
    if (!this.isWritten) await this.write()
    if (this.isWritten && this.changes.cleared) this.removeBrowserFiles()
  }

  private removeBrowserFiles(): boolean {
    try {
      rmSync(this.browserFiles, { recursive: true, force: true, maxRetries: 3 })
      return true
    } catch (error) {
      console.error("The browser's old page storage could not be removed:", error)
      return false
    }
  }

  private writeIn(delay: number): void {
    this.timer ??= setTimeout(() => {
      this.timer = null
      this.writing = this.writing.then(() => this.write())
    }, delay)
  }

  private async write(): Promise<void> {
    this.isWritten = true
    try {
      await writeWholeFile(this.path, JSON.stringify(plain(this.changes)))
    } catch (error) {
      this.isWritten = false
      console.error('The latest settings could not be written to the disk:', error)
      this.writeIn(RETRY_DELAY_MS)
    }
  }
}

const plain = ({ cleared, values }: Changes) => ({ cleared, values: [...values] })

function readChanges(path: string): Changes {
  try {
    const { cleared, values } = JSON.parse(readFileSync(path, 'utf8')) as ReturnType<typeof plain>
    return { cleared, values: new Map(values) }
  } catch {
    return { cleared: false, values: new Map() }
  }
}

/** Room first: in almost full storage a value that has grown might not fit beside the old ones. */
const handBack = (changes: Changes) => `{
  const [visit] = performance.getEntriesByType('navigation')
  if (window === window.top && location.protocol.startsWith('http') && visit.type !== 'reload') {
    const { cleared, values } = ${JSON.stringify(plain(changes))}
    if (cleared) localStorage.clear()
    for (const [key] of values) localStorage.removeItem(key)
    for (const [key, value] of values) if (value !== null) localStorage.setItem(key, value)
  }
}`
