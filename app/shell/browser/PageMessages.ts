import type { PageMessage, ShellMessage } from '../pagePort.ts'
import type { AppWindow, Handler, MessageHub } from '../Shell.ts'

export class PageMessages implements MessageHub {
  private readonly handlers = new Map<string, Handler>()

  /** Bound, so that it can be passed on alone. */
  readonly handle = (channel: string, handler: Handler): void => {
    this.handlers.set(channel, handler)
  }

  async receive(
    sender: AppWindow,
    message: PageMessage,
    answer: (message: ShellMessage) => void,
  ): Promise<void> {
    try {
      const handler = this.handlers.get(message.channel)
      if (!handler) throw new Error(`No handler for "${message.channel}".`)
      const value = await handler(sender, ...(message.payload as never[]))
      if (message.kind === 'request') answer({ kind: 'answer', id: message.id, value })
    } catch (error) {
      const text = error instanceof Error ? error.message : String(error)
      if (message.kind === 'request') answer({ kind: 'failure', id: message.id, message: text })
      else console.error(`Message "${message.channel}" failed:`, text)
    }
  }
}
