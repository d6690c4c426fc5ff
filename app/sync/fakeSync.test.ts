import { expect, test } from 'vitest'
import { nobody } from '../accounts/nobody.ts'
import { createFakeSync } from './fakeSync.ts'

test('plays scripted answers, each once, and keeps what it was asked', async () => {
  const told: string[] = []
  const fake = createFakeSync((event) => told.push(event), nobody)
  const refusal = { ok: false, error: { code: 'unsynced', message: 'Wait.' } }
  fake.control({ results: { signOut: [refusal] }, onNow: { state: 'offline' } })
  expect(told).toEqual([])
  expect(fake.handle('now', undefined)).toMatchObject({ state: 'offline' })
  expect(fake.control({ status: { state: 'synced' } }).status).toMatchObject({ state: 'synced' })
  expect(fake.handle('now', undefined)).toMatchObject({ state: 'synced' })
  expect(await fake.handle('signOut', { wipe: true })).toMatchObject({
    ...refusal,
    status: { state: 'synced' },
  })
  expect(await fake.handle('signOut', { wipe: true })).toMatchObject({ ok: true, status: { state: 'off' } })
  expect(fake.handle('getVaultConflict', undefined)).toMatchObject({ diary: 'off' })
  expect(fake.control({}).calls.map(({ name }) => name)).toEqual([
    'now',
    'now',
    'signOut',
    'signOut',
    'getVaultConflict',
  ])
  expect(told.at(-1)).toBe('sync:status')
})
