import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { createConnection, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** Unix sockets take only short paths. */
const LONGEST_SOCKET_PATH = 100

function socketPath(userData: string): string {
  const mark = createHash('sha256').update(userData).digest('hex').slice(0, 16)
  if (process.platform === 'win32') return `\\\\.\\pipe\\pellmora-${mark}`
  const inside = join(userData, 'instance.sock')
  return inside.length <= LONGEST_SOCKET_PATH ? inside : join(tmpdir(), `pellmora-${mark}.sock`)
}

function ask(path: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = createConnection(path)
    socket.once('error', () => resolve(false))
    socket.once('data', () => {
      socket.end()
      resolve(true)
    })
    socket.once('close', () => resolve(false))
  })
}

/** Asks a running instance on the same data to come forward; false when there is none, or only one that is ending. */
export const wakeRunning = (userData: string): Promise<boolean> => ask(socketPath(userData))

/**
 * Hears of later starts. Only the instance that holds the database may call it: it takes the place of whatever a
 * crashed one left behind. `onStart` answers whether this instance stays. Answers what ends the listening.
 */
export async function hearStarts(userData: string, onStart: () => boolean): Promise<() => void> {
  const path = socketPath(userData)
  if (process.platform !== 'win32') rmSync(path, { force: true })
  const server = createServer((socket) => {
    socket.on('error', () => {})
    socket.end(onStart() ? 'here' : '')
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(path, resolve)
  })
  server.unref()
  return () => server.close()
}
