import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'

export type Display = { readonly name: string; close(): void }

const screen = (size: string) => ['-screen', '0', `${size}x24`, '-nolisten', 'tcp']

/** An X display of our own with a window manager. The server itself picks a number that is free. */
export async function openVirtualDisplay(size = '1280x800'): Promise<Display> {
  const server = spawn('Xvfb', ['-displayfd', '3', ...screen(size)], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const failed = once(server, 'error').then(([error]) => Promise.reject(error as Error))
  const [number] = (await Promise.race([once(server.stdio[3]!, 'data'), failed])) as [Buffer]
  const name = `:${number.toString().trim()}`
  const manager: ChildProcess = spawn('openbox', [], {
    env: { ...process.env, DISPLAY: name },
    stdio: 'ignore',
  })
  manager.on('error', () => console.warn('Without openbox the windows have no manager.'))
  return {
    name,
    close: () => {
      manager.kill()
      server.kill()
    },
  }
}
