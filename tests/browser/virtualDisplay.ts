import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'

export type Display = { readonly name: string; close(): void }

const screen = (size: string) => ['-screen', '0', `${size}x24`, '-nolisten', 'tcp']

/** An X display of our own with a window manager. The server itself picks a number that is free. */
export async function openVirtualDisplay(size = '1280x800'): Promise<Display> {
  const server = spawn('Xvfb', ['-displayfd', '3', ...screen(size)], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    // Control and C in the terminal reach the application alone, which then ends in order.
    detached: true,
  })
  const failed = once(server, 'error').then(([error]) => Promise.reject(error as Error))
  const [number] = (await Promise.race([once(server.stdio[3]!, 'data'), failed])) as [Buffer]
  const name = `:${number.toString().trim()}`
  const manager: ChildProcess = spawn('openbox', [], {
    env: { ...process.env, DISPLAY: name },
    stdio: 'ignore',
    detached: true,
  })
  manager.on('error', () => console.warn('Without openbox the windows have no manager.'))
  const close = () => {
    manager.kill()
    server.kill()
    process.off('exit', close)
  }
  process.on('exit', close)
  return { name, close }
}
