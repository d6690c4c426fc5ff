import { spawn, type ChildProcess } from 'node:child_process'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { endWithApp } from '../run.ts'
import type { TrayOptions } from '../Shell.ts'
import { readMacHotkey, type MacHotkey } from './macKeys.ts'

type Request =
  | { readonly tray: { readonly icon: string; readonly tooltip: string; readonly labels: readonly string[] } }
  | { readonly hotkey: MacHotkey }

/** The icon and each hotkey live in a process of their own, which the system's script runner gives us. */
export class MenuBar {
  private readonly hotkeys = new Set<ChildProcess>()

  constructor(private readonly assets: string) {}

  showTray({ tooltip, entries }: TrayOptions): void {
    const icon = join(this.assets, 'tray@2x.png')
    const labels = entries.map(({ label }) => label)
    this.run({ tray: { icon, tooltip, labels } }, (chosen) => entries[Number(chosen)]?.action())
  }

  registerHotkey(text: string, action: () => void): Promise<boolean> {
    const hotkey = readMacHotkey(text)
    if (!hotkey) return Promise.resolve(false)
    return new Promise((resolve) => {
      const helper = this.run({ hotkey }, (line) =>
        line === 'pressed' ? action() : resolve(line === 'taken'),
      )
      this.hotkeys.add(helper)
      helper.once('exit', () => {
        this.hotkeys.delete(helper)
        resolve(false)
      })
    })
  }

  releaseHotkeys(): void {
    for (const helper of this.hotkeys) helper.kill()
    this.hotkeys.clear()
  }

  private run(request: Request, onLine: (line: string) => void): ChildProcess {
    const script = join(this.assets, 'mac', 'menuBar.js')
    const helper = spawn('osascript', ['-l', 'JavaScript', script, JSON.stringify(request)], {
      stdio: ['ignore', 'pipe', 'ignore'],
    })
    helper.on('error', (error) => console.warn('Menu bar and hotkey: off,', error.message))
    createInterface(helper.stdout).on('line', onLine)
    endWithApp(helper)
    return helper
  }
}
