import { existsSync } from 'node:fs'
import { extname } from 'node:path'
import type { FileFilter, SaveRequest } from './Shell.ts'

/** Without the characters that some system does not take. */
export const plainName = (name: string): string =>
  // oxlint-disable-next-line no-control-regex
  name.replace(/[\\/:*?"<>|\u0000-\u001f]+/g, ' ')

/** The extension that a file of this kind must have, when the user typed none. */
export function withExtension(path: string, filters: readonly FileFilter[]): string {
  const wanted = filters[0]?.extensions.find((extension) => extension !== '*')
  return wanted && extname(path) === '' ? `${path}.${wanted}` : path
}

/**
 * A path with its extension. The dialog asks before it replaces a file, but it has not seen an extension that is added
 * here: when that names a file, the dialog comes again with the whole name.
 */
export async function askWithExtension(
  { defaultPath, filters }: SaveRequest,
  ask: (defaultPath: string) => Promise<string | null>,
): Promise<string | null> {
  const chosen = await ask(defaultPath)
  const path = chosen && withExtension(chosen, filters)
  return path && path !== chosen && existsSync(path)
    ? askWithExtension({ defaultPath: path, filters }, ask)
    : path
}
