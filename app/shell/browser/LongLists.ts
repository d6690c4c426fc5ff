import { randomUUID } from 'node:crypto'
import type { ShellMessage } from '../pagePort.ts'
import { writeList } from '../rowTable.ts'

/** Shorter answers are quicker without the second trip. */
const SHORTEST = 30_000

/**
 * Answers that a page fetches as files. The browser turns a message into a script literal and compiles it, which takes
 * ten times as long as reading the same rows from a response: half a second for some thousand tasks.
 */
export class LongLists {
  private readonly texts = new Map<string, string>()

  /** Puts a long list aside and answers with the message that says where it lies. */
  keep(message: ShellMessage, origin: string): ShellMessage {
    if (message.kind !== 'answer' || !Array.isArray(message.value)) return message
    const text = writeList(message.value)
    if (text.length < SHORTEST) return message
    const address = `${origin}/answers/${randomUUID()}`
    this.texts.set(address, text)
    return { kind: 'list', id: message.id, address }
  }

  /** Each list is fetched once. */
  take(address: string): string | undefined {
    const text = this.texts.get(address)
    this.texts.delete(address)
    return text
  }

  /** What a page has not fetched when it goes, nobody will. */
  clear(): void {
    this.texts.clear()
  }
}
