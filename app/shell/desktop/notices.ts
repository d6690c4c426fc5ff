import { spawn } from 'node:child_process'
import { endWithApp, helperFor } from './run.ts'

type Notice = { readonly title: string; readonly body: string }

/** The text may hold what a user typed; the notice service reads markup. */
const plain = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

export function showNotice({ title, body }: Notice, icon: string, onClick: () => void): void {
  const helper = helperFor('Desktop notices', ['notify-send'])
  if (!helper) return
  const args = [
    '--app-name=Pellmora',
    `--icon=${icon}`,
    '--hint=string:sound-name:message-new-instant',
    '--action=default=Open',
    '--wait',
    '--',
    title,
    plain(body),
  ]
  const child = spawn(helper, args, { stdio: ['ignore', 'pipe', 'ignore'] })
  endWithApp(child)
  child.on('error', (error) => console.warn('Could not show a notice:', error.message))
  child.once('exit', (code) => {
    if (code) console.warn('Could not show a notice: no notice service answers on this desktop.')
  })
  child.stdout.once('data', (chosen: Buffer) => {
    if (chosen.toString().trim() === 'default') onClick()
  })
  // Notices still on screen never keep the application running.
  child.unref()
  ;(child.stdout as unknown as { unref(): void }).unref()
}
