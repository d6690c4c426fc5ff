import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { createConnection, createServer, type Server } from 'node:net'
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

/** True when another instance answered; it has then been asked to come forward. */
function wakeOther(path: string): Promise<boolean> {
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

/**
 * One instance a data folder. Answers null when another one has it, which then calls its own `onSecondStart`;
 * otherwise what gives the place free again.
 */
export async function takeInstance(
  userData: string,
  onSecondStart: () => void,
): Promise<(() => void) | null> {
  const path = socketPath(userData)
  if (await wakeOther(path)) return null
  // What a crashed instance left behind answers nobody.
  if (process.platform !== 'win32') rmSync(path, { force: true })
  const server: Server = createServer((socket) => {
    socket.on('error', () => {})
    socket.end('here')
    onSecondStart()
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(path, resolve)
  })
  server.unref()
  return () => server.close()
}
