/*
 * Runs zenity or yad as a separate program and reads the chosen path from its output. A cancelled
 * dialog or empty output becomes null, whereas a desktop without either helper makes the request
 * reject. Saving goes one step further: it settles the extension first and then asks before an
 * existing file is replaced.
 */
import { existsSync } from 'node:fs'
import { withExtension } from '../fileNames.ts'
import { helperFor, runProgram } from '../run.ts'
import type { FileFilter, OpenRequest, SaveRequest } from '../Shell.ts'

/** The dialogs of zenity or yad, for desktops that have none of their own. */

const inFront = ['--center', '--on-top']

const filterArguments = (filters: readonly FileFilter[]) =>
  filters.map(
    ({ name, extensions }) =>
      `--file-filter=${name} | ${extensions.map((extension) => (extension === '*' ? '*' : `*.${extension}`)).join(' ')}`,
  )

function findHelper(): string {
  const helper = helperFor('File dialogs', ['zenity', 'yad'])
  if (!helper) throw new Error('No file dialog is available on this desktop. Install zenity or yad.')
  return helper
}

async function ask(args: readonly string[]): Promise<string | null> {
  const helper = findHelper()
  // The two programs want different options for the same dialog.
  const kind = helper.endsWith('yad')
    ? ['--file', '--width=760', '--height=520', ...inFront]
    : ['--file-selection']
  const { code, output } = await runProgram(helper, [...kind, '--title=Pellmora', ...args])
  return code === 0 && output ? output : null
}

/**
 * The closing slash makes the dialog start inside the folder rather than select it in its parent.
 */
export const askOpenPath = ({ filters, folder }: OpenRequest): Promise<string | null> =>
  ask([`--filename=${folder}/`, ...filterArguments(filters)])

export async function askSavePath({ filters, defaultPath }: SaveRequest): Promise<string | null> {
  const chosen = await ask(['--save', `--filename=${defaultPath}`, ...filterArguments(filters)])
  if (!chosen) return null
  // The extension has to come before the check: Plan may be free while Plan.md exists.
  const path = withExtension(chosen, filters)
  // The helpers' own question before a file is replaced is not in every version, and never sees an added extension.
  return !existsSync(path) || (await mayReplace(path)) ? path : null
}

async function mayReplace(path: string): Promise<boolean> {
  const helper = findHelper()
  // The helpers read this text as markup. The ampersand is replaced first, or the one in an
  // inserted &lt; would be escaped again.
  const text = `--text=Replace the existing file?\n\n${path.replaceAll('&', '&amp;').replaceAll('<', '&lt;')}`
  // The numbers are exit codes: yad's Replace ends with 0, as a yes does in zenity, so one
  // comparison serves both.
  const kind = helper.endsWith('yad')
    ? [...inFront, '--image=dialog-question', '--button=Cancel:1', '--button=Replace:0']
    : ['--question']
  return (await runProgram(helper, [...kind, '--title=Pellmora', text])).code === 0
}
