import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, join } from 'node:path'
import type { TextFileAnswer, TextFileRequest } from '@bridge/appBridge.ts'
import { findProgram } from './shell/programs.ts'
import type { AppWindow, Shell } from './shell/Shell.ts'
import { whyNotWritten, writeWholeFile } from './wholeFile.ts'

/** The user's documents folder, which Linux desktops name in the user's language. */
export function documentsFolder(): string {
  const namer = process.platform === 'linux' ? findProgram('xdg-user-dir') : null
  const named = namer && execFileSync(namer, ['DOCUMENTS'], { encoding: 'utf8' }).trim()
  const folder = named || join(homedir(), 'Documents')
  return existsSync(folder) ? folder : homedir()
}

export async function saveTextFile(
  shell: Shell,
  parent: AppWindow | null,
  { defaultName, content, filters }: TextFileRequest,
): Promise<TextFileAnswer> {
  try {
    const filePath = await shell.saveDialog(parent, {
      // A name from a page never leads out of the folder.
      defaultPath: join(documentsFolder(), basename(defaultName || 'export.txt')),
      filters: filters?.length ? filters : [{ name: 'All files', extensions: ['*'] }],
    })
    if (!filePath) return { saved: false }
    await writeWholeFile(filePath, String(content))
    return { saved: true, filePath }
  } catch (error) {
    console.error('The file was not written:', error)
    return { saved: false, error: whyNotWritten(error) }
  }
}
