/*
 * Starts a private dbus-daemon and lets a test take service names on it. The daemon's address goes
 * into the environment, so code that opens the session bus without naming one meets the played
 * programs there. Every played program has a connection of its own, and closing ends these before
 * it stops the daemon.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { Message, sessionBus, type MessageBus } from '@jellybrick/dbus-next'

export type Answer = readonly [signature: string, ...body: unknown[]]
/**
 * Undefined leaves the method unhandled, while an empty signature is a reply without a body.
 */
type Respond = (method: string, body: readonly unknown[]) => Answer | undefined

/** A session bus of our own, on which a test plays the parts of the desktop. */
export async function openTestBus() {
  const daemon = spawn('dbus-daemon', ['--session', '--nofork', '--print-address=1'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  // The daemon prints its address when it is ready, so this also waits for its start.
  const [address] = (await once(daemon.stdout, 'data')) as [Buffer]
  process.env.DBUS_SESSION_BUS_ADDRESS = address.toString().trim()
  const connections: MessageBus[] = []

  return {
    /** A program of the desktop. Answers how it sends signals and calls others. */
    play: async (name: string, respond: Respond) => {
      const bus = sessionBus({ busAddress: address.toString().trim() })
      connections.push(bus)
      await once(bus, 'connect')
      bus.addMethodHandler((message) => {
        const answer = respond(message.member, message.body)
        if (answer) bus.send(Message.newMethodReturn(message, answer[0], answer.slice(1)))
        return answer !== undefined
      })
      // The name comes after the handler, because whoever waits for the name may call at once.
      await bus.requestName(name)
      return {
        signal: (path: string, spoken: string, member: string, signature: string, ...body: unknown[]) =>
          bus.send(Message.newSignal(path, spoken, member, signature, body)),
        ask: async (
          destination: string,
          path: string,
          spoken: string,
          member: string,
          signature = '',
          ...body: unknown[]
        ) =>
          (await bus.call(new Message({ destination, path, interface: spoken, member, signature, body })))!
            .body,
      }
    },
    close: () => {
      for (const bus of connections) bus.disconnect()
      daemon.kill()
    },
  }
}
