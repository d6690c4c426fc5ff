import { spawn, spawnSync } from 'node:child_process'
import { mkdtempSync, renameSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { findBrowser, profileOf } from '../../app/shell/browser/findBrowser.ts'
import { rootFlags } from '../../app/shell/browser/launchBrowser.ts'
import { openDesktop } from './desktop.ts'
import { eventually } from './eventually.ts'
import { builtMain, launchApp, removeFolder } from './launchApp.ts'

function standIn(script: string) {
  const folder = mkdtempSync(join(tmpdir(), 'pellmora-browser-'))
  onTestFinished(() => removeFolder(folder))
  const path = join(folder, 'browser.sh')
  writeFileSync(path, `#!/bin/sh\n${script}\n`, { mode: 0o755 })
  return { folder, path }
}

/** Outlives its last window, as every browser does on a Mac: it begins without one, and a second call brings the first. */
const stayingBrowser = (real: string) => `
[ "$1" = --remote-debugging-pipe ] || exec '${real}' "$@"
shift
for word; do case $word in --user-data-dir=*) profile=\${word#*=};; esac; done
(until [ -s "$profile/DevToolsActivePort" ]; do sleep 0.1; done; exec '${real}' "$@") 3<&- 4>&- &
exec '${real}' --remote-debugging-pipe --no-startup-window "$@"`

async function launchAndCloseWindow(env: Readonly<Record<string, string>> = {}) {
  const { path } = standIn(stayingBrowser(findBrowser()))
  const app = await launchApp({ env: { ...env, PELLMORA_BROWSER: path } })
  const desktop = await openDesktop(app.display)
  onTestFinished(async () => {
    desktop.close()
    await app.close()
  })
  await desktop.pressClose('Pellmora')
  return { app, desktop }
}

test('the application ends with its window, also when the browser would stay', async () => {
  const { app } = await launchAndCloseWindow()
  expect(await app.ended).toBe(0)
})

test('as on a Mac it stays, and has a window again when it is started or activated', async () => {
  const { app, desktop } = await launchAndCloseWindow({ PELLMORA_OUTLIVES_WINDOW: '1' })
  const shows = (titles: readonly string[]) =>
    eventually(async () => expect(Object.keys(await desktop.windows())).toEqual(titles))
  await shows([])
  expect(await app.startAgain()).toBe(0)
  await shows(['Pellmora'])

  await desktop.pressClose('Pellmora')
  await shows([])
  // What a click on the browser in the Dock does: it opens an empty window of its own.
  spawn(findBrowser(), [`--user-data-dir=${profileOf(findBrowser(), app.userData)}`, ...rootFlags], {
    env: { ...process.env, DISPLAY: app.display },
    stdio: 'ignore',
  })
  await shows(['Pellmora'])
})

test('while the program of the browser is gone the application goes on, and its other windows open later', async () => {
  const { path } = standIn(`exec '${findBrowser()}' "$@"`)
  const app = await launchApp({ env: { PELLMORA_BROWSER: path } })
  const desktop = await openDesktop(app.display)
  onTestFinished(async () => {
    desktop.close()
    await app.close()
  })
  const isMini = () => app.page.evaluate(() => window.AppBridge!.getMiniMode())
  renameSync(path, `${path}.old`)
  await app.page.evaluate(() => window.AppBridge!.toggleMiniMode(true))
  await eventually(async () => {
    expect(await isMini()).toBe(false)
    expect((await desktop.windows()).Pellmora).toMatchObject({ minimized: false, focused: true })
  })

  renameSync(`${path}.old`, path)
  await app.page.evaluate(() => window.AppBridge!.toggleMiniMode(true))
  await app.windowPage('mini')
})

test('a browser that opens no window is quoted, with the way to choose another', () => {
  const { folder, path } = standIn('echo "SingletonLock: Permission denied" >&2; exit 21')
  const { status, stderr } = spawnSync(process.execPath, [builtMain()], {
    env: { ...process.env, PELLMORA_TEST: '1', PELLMORA_USER_DATA: folder, PELLMORA_BROWSER: path },
    encoding: 'utf8',
  })
  expect(status).toBe(1)
  expect(stderr).toMatch(/SingletonLock: Permission denied[^]*PELLMORA_BROWSER/)
})
