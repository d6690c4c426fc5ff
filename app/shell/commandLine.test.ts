import { execFileSync } from 'node:child_process'
import { expect, test } from 'vitest'
import { commandLine } from './commandLine.ts'

test('a shell reads every part of a command as it was', () => {
  const parts = ['/opt/a b/node', 'it’s "$HOME" `id` \\ 100%.js', '--capture', '']
  const script = `for part in ${commandLine(parts)}; do printf '%s\\n' "$part"; done`
  expect(execFileSync('/bin/sh', ['-c', script], { encoding: 'utf8' }).split('\n').slice(0, -1)).toEqual(
    parts,
  )
})
