import { existsSync } from 'node:fs'
import { extname } from 'node:path'
import type { FileFilter, OpenRequest, SaveRequest } from '../Shell.ts'
import { findProgram } from '../programs.ts'
import { helperFor, runProgram } from './run.ts'

const inFront = ['--center', '--on-top']

const filterArguments = (filters: readonly FileFilter[]) =>
  filters.map(
    ({ name, extensions }) =>
      `--file-filter=${name} | ${extensions.map((extension) => (extension === '*' ? '*' : `*.${extension}`)).join(' ')}`,
  )

/** The extension that a file of this kind must have, when the user typed none. */
export function withExtension(path: string, filters: readonly FileFilter[]): string {
  const wanted = filters[0]?.extensions.find((extension) => extension !== '*')
  return wanted && extname(path) === '' ? `${path}.${wanted}` : path
}

async function askLinux(args: readonly string[]): Promise<string | null> {
  const helper = helperFor('File dialogs', ['zenity', 'yad'])
  if (!helper) throw new Error('No file dialog is available on this desktop. Install zenity or yad.')
  const kind = helper.endsWith('yad')
    ? ['--file', '--width=760', '--height=520', ...inFront]
    : ['--file-selection']
  const { code, output } = await runProgram(helper, [...kind, '--title=Pellmora', ...args])
  return code === 0 && output ? output : null
}

/** The system's own dialog through PowerShell; paths travel in the environment, so no quoting can go wrong. */
async function askWindows(
  kind: 'Open' | 'Save',
  filters: readonly FileFilter[],
  path: string,
): Promise<string | null> {
  const shell = findProgram('powershell.exe')
  if (!shell) throw new Error('No file dialog is available on this desktop.')
  const filter = filters
    .map(({ name, extensions }) => `${name}|${extensions.map((extension) => `*.${extension}`).join(';')}`)
    .join('|')
  const quoted = (text: string) => `'${text.replaceAll("'", "''")}'`
  const script = [
    'Add-Type -AssemblyName System.Windows.Forms',
    `$d = New-Object System.Windows.Forms.${kind}FileDialog`,
    `$d.Filter = ${quoted(filter)}`,
    `$d.FileName = ${quoted(path)}`,
    '[Console]::OutputEncoding = [Text.Encoding]::UTF8',
    'if ($d.ShowDialog() -eq "OK") { $d.FileName }',
  ].join('; ')
  const { output } = await runProgram(shell, ['-NoProfile', '-STA', '-Command', script])
  return output || null
}

export function askOpenPath({ filters, folder }: OpenRequest): Promise<string | null> {
  return process.platform === 'win32'
    ? askWindows('Open', filters, '')
    : askLinux([`--filename=${folder}/`, ...filterArguments(filters)])
}

export async function askSavePath({ filters, defaultPath }: SaveRequest): Promise<string | null> {
  if (process.platform === 'win32') return askWindows('Save', filters, defaultPath)
  const chosen = await askLinux(['--save', `--filename=${defaultPath}`, ...filterArguments(filters)])
  if (!chosen) return null
  const path = withExtension(chosen, filters)
  // The helpers' own question before a file is replaced is not in every version, and never sees an added extension.
  return !existsSync(path) || (await mayReplace(path)) ? path : null
}

async function mayReplace(path: string): Promise<boolean> {
  const helper = helperFor('File dialogs', ['zenity', 'yad'])
  if (!helper) return false
  const text = `--text=Replace the existing file?\n\n${path.replaceAll('&', '&amp;').replaceAll('<', '&lt;')}`
  const kind = helper.endsWith('yad')
    ? [...inFront, '--image=dialog-question', '--button=Cancel:1', '--button=Replace:0']
    : ['--question']
  return (await runProgram(helper, [...kind, '--title=Pellmora', text])).code === 0
}
