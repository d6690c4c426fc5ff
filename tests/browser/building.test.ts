import { spawnSync } from 'node:child_process'
import { cpSync, mkdtempSync, readdirSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { builtMain, launchApp, removeFolder } from './launchApp.ts'

test('a start builds only after a change, and never under a running application', async () => {
  // Beside the other builds, where it finds its packages.
  const folder = mkdtempSync('dist-copy-')
  onTestFinished(() => removeFolder(folder))
  cpSync(join(builtMain(), '../..'), folder, { recursive: true })
  writeFileSync(join(folder, '.built-from'), 'other sources')
  const build = (...args: string[]) =>
    spawnSync(process.execPath, ['scripts/build.mjs', '--out', folder, ...args], {
      env: { ...process.env, NODE_ENV: undefined },
    }).status
  const written = () => ['index.html', 'app/main.js'].map((name) => statSync(join(folder, name)).ctimeMs)

  const old = written()
  vi.stubEnv('PELLMORA_BUILD', folder)
  const app = await launchApp()
  onTestFinished(() => app.close())
  expect([build('--for-start'), build(), written()]).toEqual([0, 1, old])

  // However it ends, it holds nothing any more.
  process.kill(app.processId, 'SIGKILL')
  await app.ended
  expect(build('--for-start')).toBe(0)
  const renewed = written()
  expect(renewed).not.toEqual(old)
  expect(readdirSync(join(folder, 'assets')).filter((name) => name.startsWith('Gallery'))).toEqual([])
  expect([build('--for-start'), written()]).toEqual([0, renewed])
})
