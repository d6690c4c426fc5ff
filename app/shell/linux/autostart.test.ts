/*
 * Switches the login entry on and off through the control and, in between, edits its file the way
 * a desktop would. The stubbed folder keeps all of this out of the real configuration.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { autostart } from './autostart.ts'

test('start with the system can be switched on and off here and in the desktop itself', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'pellmora-autostart-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  vi.stubEnv('XDG_CONFIG_HOME', folder)
  const control = autostart(['/usr/bin/node', '/home/ann/100% mine/main.js'])
  expect(await control.enabled()).toBe(false)

  await control.set(true)
  expect(await control.enabled()).toBe(true)
  const path = join(folder, 'autostart', 'pellmora.desktop')
  const entry = readFileSync(path, 'utf8')
  // The space puts the path in quotes, and the doubled percent sign stands for a single one.
  expect(entry).toContain('\nExec=/usr/bin/node "/home/ann/100%% mine/main.js" --at-login\n')
  writeFileSync(path, `${entry}X-GNOME-Autostart-enabled=false\n`)
  expect(await control.enabled()).toBe(false)

  // Switching on writes the whole file anew, which drops the line added above.
  await control.set(true)
  expect(await control.enabled()).toBe(true)
  await control.set(false)
  expect(await control.enabled()).toBe(false)
})
