import { mkdirSync, symlinkSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { testFolder } from '../../database/testStore.ts'
import { findBrowser, profileOf } from './findBrowser.ts'

vi.mock('node:os', async (original) => ({ ...(await original<object>()), homedir: () => process.env.HOME }))
afterEach(() => void vi.unstubAllEnvs())

function write(path: string, text = ''): string {
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, text, { mode: 0o755 })
  return path
}

/** As Ubuntu installs its Chromium. */
function ubuntu() {
  const home = testFolder()
  const bin = join(home, 'bin')
  vi.stubEnv('HOME', home)
  vi.stubEnv('PATH', bin)
  vi.stubEnv('PELLMORA_BROWSER', '')
  const link = join(bin, 'chromium')
  symlinkSync(write(join(bin, 'snap')), link)
  const script = write(join(bin, 'chromium-browser'), '#!/bin/sh\nexec /snap/bin/chromium "$@"\n')
  return { home, link, script, installChrome: () => write(join(bin, 'google-chrome')) }
}

test('a snap gets a profile where it may write, one for each data folder', () => {
  const { home, link, script } = ubuntu()
  const hidden = join(home, '.config/Pellmora')
  const profiles = [hidden, '/tmp/Pellmora'].map((userData) => profileOf(link, userData))
  expect(profiles.map(dirname)).toEqual(Array(2).fill(join(home, 'snap/chromium/common')))
  expect(profiles[0]).not.toBe(profiles[1])
  expect(profileOf(script, hidden)).toBe(profiles[0])
  expect(profileOf(link, join(home, 'Desk'))).toBe(join(home, 'Desk/browser'))
})

test('another browser is preferred to a snap, but does not take the settings away from it', () => {
  const { home, link, installChrome } = ubuntu()
  const [used, fresh] = [join(home, '.used'), join(home, '.fresh')]
  expect(findBrowser(used)).toBe(link)
  write(join(profileOf(link, used), 'Local State'))
  const chrome = installChrome()
  expect([findBrowser(used), findBrowser(fresh)]).toEqual([link, chrome])
})
