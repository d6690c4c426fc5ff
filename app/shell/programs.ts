import { accessSync, constants } from 'node:fs'
import { delimiter, isAbsolute, join } from 'node:path'
import browsers from '../config/browsers.json'

function isExecutable(path: string): boolean {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

/** The full path of a program of the machine, or null when it has none of that name. */
export function findProgram(name: string): string | null {
  if (isAbsolute(name)) return isExecutable(name) ? name : null
  const folders = (process.env.PATH ?? '').split(delimiter).filter(Boolean)
  return folders.map((folder) => join(folder, name)).find(isExecutable) ?? null
}

export function findBrowser(): string {
  const chosen = process.env.PELLMORA_BROWSER
  const names: readonly string[] = chosen
    ? [chosen]
    : (browsers[process.platform as keyof typeof browsers] ?? [])
  for (const name of names) {
    const path = findProgram(name)
    if (path) return path
  }
  throw new Error('Pellmora needs a Chromium-family browser on this machine and found none.')
}
