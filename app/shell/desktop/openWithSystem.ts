import { spawn } from 'node:child_process'
import { helperFor } from './run.ts'

const openers: Partial<Record<NodeJS.Platform, readonly string[]>> = {
  win32: ['explorer.exe'],
  darwin: ['open'],
}

function open(target: string): string {
  const helper = helperFor('Opening links and folders', openers[process.platform] ?? ['xdg-open'])
  if (!helper) return 'This desktop has no program that opens it.'
  spawn(helper, [target], { detached: true, stdio: 'ignore' })
    .on('error', (error) => console.warn('Could not open:', error.message))
    .unref()
  return ''
}

/** A link in a shared text may name a local file or start a program: only web and mail addresses are opened. */
export function openableAddress(address: string): string | null {
  try {
    const url = new URL(address)
    return ['http:', 'https:', 'mailto:'].includes(url.protocol) ? url.href : null
  } catch {
    return null
  }
}

export function openAddress(address: string): boolean {
  const href = openableAddress(address)
  return href !== null && open(href) === ''
}

export const openFolder = (path: string): string => open(path)
