import { spawn } from 'node:child_process'
import { once } from 'node:events'

export type Display = { readonly name: string; close(): void }

/** Control and C in the terminal reach the application alone, which then ends in order. */
const detached = true

const screen = (size: string) => ['-screen', '0', `${size}x24`, '-nolisten', 'tcp']

/** An X display of our own with a window manager. The server itself picks a number that is free. */
export async function openVirtualDisplay(size = '1280x800'): Promise<Display> {
  const server = spawn('Xvfb', ['-displayfd', '3', ...screen(size)], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    detached,
  })
  const failed = once(server, 'error').then(([error]) => Promise.reject(error as Error))
  const [number] = (await Promise.race([once(server.stdio[3]!, 'data'), failed])) as [Buffer]
  const name = `:${number.toString().trim()}`
  const manager = spawn('openbox', [], {
    env: { ...process.env, DISPLAY: name },
    stdio: 'ignore',
    detached,
  })
  manager.on('error', () => console.warn('Without openbox the windows have no manager.'))
  // Its input ends with this process, even when that is killed and can put nothing away itself.
  const keeper = spawn('sh', ['-c', `cat; kill ${manager.pid ?? ''} ${server.pid}`], {
    stdio: ['pipe', 'ignore', 'ignore'],
    detached,
  })
  return { name, close: () => void keeper.stdin.end() }
}
