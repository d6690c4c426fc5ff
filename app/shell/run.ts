import { execFile, type ChildProcess } from 'node:child_process'
import { findProgram } from './programs.ts'

const reported = new Set<string>()

/** The first of these programs that the machine has. The log says once what is off without any. */
export function helperFor(feature: string, programs: readonly string[]): string | null {
  const found = programs.map(findProgram).find((path) => path !== null) ?? null
  if (!found && !reported.has(feature)) {
    reported.add(feature)
    console.warn(`${feature}: off, because this desktop has none of: ${programs.join(', ')}`)
  }
  return found
}

const helpers = new Set<ChildProcess>()
process.on('exit', () => helpers.forEach((helper) => helper.kill()))

/** A notice or an open dialog must not outlive the application. */
export function endWithApp(helper: ChildProcess): void {
  helpers.add(helper)
  helper.once('exit', () => helpers.delete(helper))
}

export type Finished = { readonly code: number; readonly output: string }

export function runProgram(path: string, args: readonly string[]): Promise<Finished> {
  return new Promise((resolve) => {
    const helper = execFile(path, [...args], { encoding: 'utf8' }, (error, output) =>
      resolve({
        code: error ? (typeof error.code === 'number' ? error.code : -1) : 0,
        output: output.trim(),
      }),
    )
    endWithApp(helper)
  })
}
