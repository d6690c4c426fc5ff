import { readFileSync } from 'node:fs'
import type { RunningApp } from './launchApp.ts'

export const childrenOf = ({ processId }: Pick<RunningApp, 'processId'>) =>
  readFileSync(`/proc/${processId}/task/${processId}/children`, 'utf8').trim().split(' ').map(Number)

/** Empty once the process has ended. */
export const commandOf = (id: number) => {
  try {
    return readFileSync(`/proc/${id}/cmdline`, 'utf8')
  } catch {
    return ''
  }
}

export const browserOf = (app: RunningApp) =>
  childrenOf(app).find((id) => commandOf(id).includes('--remote-debugging'))!
