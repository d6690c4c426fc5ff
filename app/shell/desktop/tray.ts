import { spawn } from 'node:child_process'
import type { TrayOptions } from '../Shell.ts'
import { helperFor } from './run.ts'

/** Runs the given program until the shell's input ends, which it does however this process goes. */
const followInput = '"$@" </dev/null & cat; kill $!'

export function showTray({ icon, tooltip, entries }: TrayOptions): void {
  if (process.platform !== 'linux') {
    console.warn('Tray icon: off, because this desktop has no means for it yet.')
    return
  }
  const helper = helperFor('Tray icon', ['yad'])
  if (!helper) return
  // The menu's commands write to the helper's output, which is read here.
  const menu = entries.map(({ label }, index) => `${label}!echo ${index}`).join('|')
  const child = spawn(
    '/bin/sh',
    [
      '-c',
      followInput,
      'tray',
      helper,
      '--notification',
      `--image=${icon}`,
      `--text=${tooltip}`,
      `--menu=${menu}`,
      '--command=:',
    ],
    { stdio: ['pipe', 'pipe', 'ignore'] },
  )
  child.on('error', (error) => console.warn('Tray icon: off,', error.message))
  child.stdout.on('data', (chosen: Buffer) => entries[Number.parseInt(chosen.toString(), 10)]?.action())
}
