import type { EventEmitter } from 'node:events'
import { Message, MessageType, sessionBus, type MessageBus } from '@jellybrick/dbus-next'

let opened: Promise<MessageBus> | undefined

/** The programs of a desktop talk to each other over this bus. Fails where there is none. */
export const openBus = (): Promise<MessageBus> =>
  (opened ??= new Promise((resolve, reject) => {
    const bus = sessionBus()
    // Its types know nothing of this one.
    ;(bus as EventEmitter).on('error', reject)
    bus.once('connect', () => resolve(bus))
  }))

/** Where a service answers: its name on the bus, an object of it, and the interface that is spoken. */
export type Service = { readonly destination: string; readonly path: string; readonly interface: string }

export async function call<Answer extends readonly unknown[] = []>(
  service: Service,
  member: string,
  signature = '',
  ...body: unknown[]
): Promise<Answer> {
  const bus = await openBus()
  const reply = await bus.call(new Message({ ...service, member, signature, body }))
  return (reply?.body ?? []) as unknown as Answer
}

const broker: Service = {
  destination: 'org.freedesktop.DBus',
  path: '/org/freedesktop/DBus',
  interface: 'org.freedesktop.DBus',
}

/** Hears a signal of every program that speaks the interface. Answers what ends the listening. */
export async function onSignal<Body extends readonly unknown[]>(
  spoken: string,
  member: string,
  listener: (path: string, ...body: Body) => void,
): Promise<() => void> {
  const bus = await openBus()
  const hear = (message: Message) => {
    if (message.type === MessageType.SIGNAL && message.interface === spoken && message.member === member)
      listener(message.path, ...(message.body as unknown as Body))
  }
  bus.on('message', hear)
  await call(broker, 'AddMatch', 's', `type='signal',interface='${spoken}',member='${member}'`)
  return () => void bus.off('message', hear)
}

/** Runs the listener whenever a program takes the name, at once if one has it already. */
export async function whenever(name: string, listener: () => void): Promise<void> {
  await onSignal<[string, string, string]>(
    broker.interface,
    'NameOwnerChanged',
    (_path, changed, _old, owner) => {
      if (changed === name && owner) listener()
    },
  )
  const [isThere] = await call<[boolean]>(broker, 'NameHasOwner', 's', name)
  if (isThere) listener()
}
