import type { ChildProcess } from 'node:child_process'
import { subscribe, unsubscribe } from 'node:diagnostics_channel'

/** Its message is all that the user needs to read. */
export class NoWindowError extends Error {
  constructor(reason: string) {
    super(
      `${reason}\nPellmora opens its windows with Chromium, Chrome or Edge. To choose one, set PELLMORA_BROWSER to the path of its program.`,
    )
  }
}

const KEPT_CHARACTERS = 1500

/**
 * Listens to the next start of the browser and answers how to tell why no window came. The library that starts it
 * keeps the browser's own complaints to itself, and hands out no process when it fails.
 */
export function overhearBrowser(executable: string): (failure?: Error) => NoWindowError {
  let said = ''
  const listen = (message: unknown) => {
    const { process: child } = message as { readonly process: ChildProcess }
    child.once('spawn', () => {
      if (child.spawnfile !== executable) return
      unsubscribe('child_process', listen)
      child.stderr?.on('data', (text: Buffer) => (said = (said + text.toString()).slice(-KEPT_CHARACTERS)))
    })
  }
  subscribe('child_process', listen)
  return (failure) => {
    const reason = said.trim() || failure?.message || 'It gave no reason.'
    return new NoWindowError(`The browser ${executable} opened no window:\n\n${reason}\n`)
  }
}
