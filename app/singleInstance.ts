import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { createConnection, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Wish } from './environment.ts'

/** Unix sockets take only short paths. */
const LONGEST_SOCKET_PATH = 100

function socketPath(userData: string): string {
  const mark = createHash('sha256').update(userData).digest('hex').slice(0, 16)
  if (process.platform === 'win32') return `\\\\.\\pipe\\pellmora-${mark}`
  const inside = join(userData, 'instance.sock')
  return inside.length <= LONGEST_SOCKET_PATH ? inside : join(tmpdir(), `pellmora-${mark}.sock`)
}

/** An instance that hangs has this long to come to itself. */
const ANSWER_WAIT_MS = 5000

/** `ending`: one that is on its way out. `silent`: one that hangs. */
export type Running = 'here' | 'ending' | 'silent' | 'nobody'

/** Hands the wish to a running instance on the same data. */
export function wakeRunning(userData: string, wish: Wish): Promise<Running> {
  return new Promise((resolve) => {
    const socket = createConnection(socketPath(userData), () => socket.write(wish))
    socket.once('error', () => resolve('nobody'))
    socket.once('data', () => {
      socket.end()
      resolve('here')
    })
    socket.once('close', () => resolve('ending'))
    socket.setTimeout(ANSWER_WAIT_MS, () => {
      resolve('silent')
      socket.destroy()
    })
  })
}

/**
 * Hears of later starts. Only the instance that holds the database may call it: it takes the place of whatever a
 * crashed one left behind. `onStart` answers whether this instance stays. Answers what ends the listening.
 */
export async function hearStarts(userData: string, onStart: (wish: Wish) => boolean): Promise<() => void> {
  const path = socketPath(userData)
  if (process.platform !== 'win32') rmSync(path, { force: true })
  const server = createServer((socket) => {
    socket.on('error', () => {})
    socket.once('data', (wish: Buffer) => socket.end(onStart(wish.toString() as Wish) ? 'here' : ''))
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(path, resolve)
  })
  server.unref()
  return () => server.close()
}
