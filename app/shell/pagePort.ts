/** Wire format between a page and the main process, and the page's end of it. */
import { readList } from './rowTable.ts'

export type PageMessage =
  | {
      readonly kind: 'request'
      readonly id: number
      readonly channel: string
      readonly payload: readonly unknown[]
    }
  | { readonly kind: 'message'; readonly channel: string; readonly payload: readonly unknown[] }

export type ShellMessage =
  | { readonly kind: 'answer'; readonly id: number; readonly value?: unknown }
  /** A long list, to be fetched from this address. */
  | { readonly kind: 'list'; readonly id: number; readonly address: string }
  | { readonly kind: 'failure'; readonly id: number; readonly message: string }
  | { readonly kind: 'event'; readonly channel: string; readonly payload?: unknown }

export const sendName = '__pellmoraSend'
export const receiveName = '__pellmoraReceive'

export type PagePort = {
  request<Answer>(channel: string, ...payload: unknown[]): Promise<Answer>
  post(channel: string, ...payload: unknown[]): void
  listen<Payload>(channel: string, callback: (payload: Payload) => void): () => void
}

/** What is left out at the end must not arrive as null: the other side's default values would not apply. */
const given = (payload: readonly unknown[]) =>
  payload.slice(0, payload.findLastIndex((value) => value !== undefined) + 1)

type Waiting = { readonly resolve: (value: never) => void; readonly reject: (error: Error) => void }

export function openPagePort(): PagePort {
  const globals = globalThis as unknown as Record<string, unknown>
  const send = globals[sendName] as (text: string) => void
  delete globals[sendName]

  const fetchText = async (address: string) => (await fetch(address)).text()

  const waiting = new Map<number, Waiting>()
  const listeners = new Map<string, Set<{ readonly callback: (payload: never) => void }>>()
  let lastId = 0

  const receive = (text: string): void => {
    const message = JSON.parse(text) as ShellMessage
    if (message.kind === 'event') {
      for (const { callback } of listeners.get(message.channel) ?? []) callback(message.payload as never)
      return
    }
    const request = waiting.get(message.id)
    waiting.delete(message.id)
    if (message.kind === 'answer') request?.resolve(message.value as never)
    else if (message.kind === 'list')
      void fetchText(message.address)
        .then(readList)
        .then(request?.resolve as never, request?.reject)
    else request?.reject(new Error(message.message))
  }
  Object.defineProperty(globalThis, receiveName, { value: receive })

  const write = (message: PageMessage) => send(JSON.stringify(message))
  return {
    request: (channel, ...payload) =>
      new Promise((resolve, reject) => {
        const id = ++lastId
        waiting.set(id, { resolve, reject })
        write({ kind: 'request', id, channel, payload: given(payload) })
      }),
    post: (channel, ...payload) => write({ kind: 'message', channel, payload: given(payload) }),
    listen: (channel, callback) => {
      const entry = { callback }
      const set = listeners.get(channel) ?? new Set()
      listeners.set(channel, set.add(entry))
      return () => void set.delete(entry)
    },
  }
}
