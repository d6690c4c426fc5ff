import { environment } from './environment.ts'
import { createSecretBox } from './shell/secretBox.ts'
import type { Shell } from './shell/Shell.ts'
import type { AppWindows } from './windows.ts'

/**
 * In simulation mode no file dialog opens: the run says beforehand which path the next one answers. Nor does a run
 * touch the user's keyring or autostart, or depend on the machine's network.
 */
export function simulateDesktop(shell: Shell): Shell {
  let nextPath: string | null = null
  const answer = async () => {
    const path = nextPath
    nextPath = null
    return path
  }
  shell.messages.handle('test-dialog-answer', (_sender, path: string | null) => {
    nextPath = path
  })
  const secrets = environment.fakeSecrets ? createSecretBox(Buffer.alloc(32)) : null
  return {
    ...shell,
    openDialog: answer,
    saveDialog: answer,
    secrets: async () => secrets,
    isOnline: () => true,
    launchAtLogin: { supported: false, enabled: async () => false, set: async () => {} },
  }
}

export function registerTestChannels(shell: Shell, windows: AppWindows): void {
  shell.messages.handle('test-main-shown', () => windows.mainShown)
  shell.messages.handle('test-show-capture', () => windows.showCapture())
  // As if the mini window had asked.
  shell.messages.handle('test-mini-command', (_sender, command: unknown) =>
    windows.main?.send('mini-command', command),
  )
}
