import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { PdfAnswer, PdfRequest } from '@bridge/appBridge.ts'
import { documentsFolder } from './documents.ts'
import { plainName } from './shell/fileNames.ts'
import type { AppWindow, Shell } from './shell/Shell.ts'
import { whyNotWritten, writeWholeFile } from './wholeFile.ts'

/** In 16-bit text units. */
export const MAX_HTML = 60 * 1024 * 1024

const notCreated = 'Could not create the PDF.'
const failure = (error: string): PdfAnswer => ({ ok: false, error })

/** A file name that every system takes, ending in `.pdf`. */
export function safeName(suggested?: unknown): string {
  const name = plainName(String(suggested ?? 'export'))
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, 80)
  const base = name || 'export'
  return /\.pdf$/i.test(base) ? base : `${base}.pdf`
}

type Context = { readonly parent: AppWindow | null; readonly simulated: boolean }

export async function exportPdf(
  shell: Shell,
  request: PdfRequest | undefined,
  { parent, simulated }: Context,
): Promise<PdfAnswer> {
  const { html, suggestedName } = request ?? {}
  if (typeof html !== 'string' || html === '') return failure('No content to export.')
  if (html.length > MAX_HTML) return failure('This is too large to export in one file.')
  try {
    const name = safeName(suggestedName)
    // What its browser lacks is no matter of the chosen place.
    const pdf = await shell
      .printToPdf(html)
      .catch((cause: unknown) => Promise.reject(new Error(notCreated, { cause })))
    const path = simulated
      ? join(await exportsFolder(shell.userData), name)
      : await shell.saveDialog(parent, {
          defaultPath: join(documentsFolder(), name),
          filters: [{ name: 'PDF document', extensions: ['pdf'] }],
        })
    if (!path) return { ok: false, cancelled: true }
    await writeWholeFile(path, pdf)
    return { ok: true, path }
  } catch (error) {
    console.error('The PDF was not written:', error)
    return failure(whyNotWritten(error) || notCreated)
  }
}

async function exportsFolder(userData: string): Promise<string> {
  const folder = join(userData, 'pdf-exports')
  await mkdir(folder, { recursive: true })
  return folder
}
