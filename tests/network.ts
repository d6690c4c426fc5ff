import { createServer, request, type IncomingMessage, type ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'
import { setTimeout as wait } from 'node:timers/promises'
import type { AddressInfo } from 'node:net'
import { onTestFinished } from 'vitest'
import { theCloud } from './cloud.ts'

export type Weather =
  | 'fine'
  /** No connection at all. */
  | 'offline'
  /** The cloud does what it is asked, but nobody hears the answer. */
  | 'answers-lost'
  /** The hosted project sleeps: an error page instead of an answer. */
  | 'paused'
  /** Milliseconds before a request reaches the cloud. */
  | { readonly slow: number }

export type Network = {
  /** Stands for the cloud's own address. */
  readonly url: string
  /** What went through, such as "POST /rest/v1/rpc/sync_pull", with the size of each answer. */
  readonly requests: { readonly name: string; readonly bytes: number }[]
  /** From now on, or only for the next `times` requests whose name matches `only`. */
  turn(weather: Weather, limits?: { readonly times?: number; readonly only?: RegExp }): void
  /** How far the clock of the PC behind this network is ahead: its sessions seem to end earlier by that much. */
  clockAhead: number
}

/** The way from one PC to the cloud. */
export async function openNetwork(): Promise<Network> {
  const cloud = new URL((await theCloud()).url)
  let weather: Weather = 'fine'
  let times = Infinity
  let only = /./

  const forward = (incoming: IncomingMessage, body: Buffer) =>
    new Promise<{ answer: IncomingMessage; body: Buffer }>((resolve, reject) => {
      const outgoing = request(
        { host: cloud.hostname, port: cloud.port, path: incoming.url, method: incoming.method },
        (answer) => buffer(answer).then((text) => resolve({ answer, body: text }), reject),
      )
      for (const [name, value] of Object.entries(incoming.headers)) if (value) outgoing.setHeader(name, value)
      outgoing.on('error', reject)
      outgoing.end(body)
    })

  const seenByClock = (answer: Buffer) =>
    Buffer.from(
      answer
        .toString()
        .replace(/("expires_at":)(\d+)/g, (_, key, at) => key + (at - Math.round(network.clockAhead / 1000))),
    )

  const handle = async (incoming: IncomingMessage, response: ServerResponse) => {
    const name = `${incoming.method} ${incoming.url?.split('?')[0]}`
    const now = only.test(name) && times-- > 0 ? weather : 'fine'
    if (now === 'offline') return void incoming.destroy()
    const body = await buffer(incoming)
    if (now === 'paused') {
      response.writeHead(503, { 'content-type': 'text/html' })
      return void response.end('<!DOCTYPE html><html><body><h1>Project paused</h1></body></html>')
    }
    if (typeof now === 'object') await wait(now.slow)
    const done = await forward(incoming, body)
    if (now === 'answers-lost') return void incoming.socket.destroy()
    const text = name.includes('/auth/') ? seenByClock(done.body) : done.body
    network.requests.push({ name, bytes: text.length })
    // An answer that came in pieces says so, which contradicts a length.
    const { 'transfer-encoding': _, ...headers } = done.answer.headers
    response.writeHead(done.answer.statusCode ?? 500, { ...headers, 'content-length': text.length })
    response.end(text)
  }

  const server = createServer((incoming, response) => {
    handle(incoming, response).catch(() => incoming.socket.destroy())
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => {
    server.close()
    server.closeAllConnections()
  })

  const network: Network = {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    requests: [],
    clockAhead: 0,
    turn(next, limits) {
      weather = next
      times = limits?.times ?? Infinity
      only = limits?.only ?? /./
    },
  }
  return network
}
