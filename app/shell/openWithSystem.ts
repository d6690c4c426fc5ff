import { spawn } from 'node:child_process'
import { findProgram } from './programs.ts'

/** Answers what went wrong, or an empty text. */
export function openWith(opener: string, target: string): string {
  const helper = findProgram(opener)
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
