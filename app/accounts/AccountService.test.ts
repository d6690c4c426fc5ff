import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { AccountStatus, ServiceResult } from '@bridge/status.ts'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createSecretBox } from '../shell/secretBox.ts'
import { AccountService } from './AccountService.ts'
import { makeStorage } from './sessionStorage.ts'
import { makeFake } from './simulatedBackend.ts'

const KNOWN = { email: 'robin@example.com', password: 'marigold482' }
const CODE = '904817'
let folder: string

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'accounts-'))
})
afterEach(() => rmSync(folder, { recursive: true }))

/** The service as a start of the program makes it. */
async function start() {
  const storage = makeStorage(folder, createSecretBox(Buffer.alloc(32, 1)))
  const fake = makeFake(storage)
  const told: AccountStatus[] = []
  const service = new AccountService(
    async () => ({ storage, start: fake.start }),
    (status) => void told.push(status),
  )
  await service.known
  const { operations } = service
  const codeOf = async (answer: Promise<ServiceResult>) => {
    const result = await answer
    return result.ok ? 'ok' : result.error.code
  }
  return { service, fake, told, codeOf, ...operations }
}

it('refuses what cannot be right without asking the server', async () => {
  const { fake, codeOf, signUp, signIn, verifySignup, setNewPassword } = await start()
  fake.control({ offline: true })
  const [email, password] = ['ada@example.com', 'marigold']
  const long = `${'a'.repeat(243)}@example.com`
  for (const [answer, code] of [
    [signUp({ email: 'ada@example', password }), 'invalid_email'],
    [signUp({ email: long, password }), 'invalid_email'],
    [signUp({ email: long.slice(1), password }), 'offline'],
    [signUp({ email, password: '1234567' }), 'weak_password'],
    [signUp({ email, password: 12345678 }), 'weak_password'],
    [signIn({ email, password: '' }), 'invalid_credentials'],
    [signIn({}), 'invalid_email'],
    [verifySignup({ email, token: '12345' }), 'invalid_code'],
    [verifySignup({ email, token: '12345a' }), 'invalid_code'],
    [verifySignup({ email, token: ' 123456 ' }), 'offline'],
    [setNewPassword({ password: 'short' }), 'weak_password'],
  ] as const)
    expect(await codeOf(answer)).toBe(code)
})

it('makes an account with a mailed code and keeps it signed in', async () => {
  const { service, told, codeOf, signUp, signIn, verifySignup } = await start()
  const password = 'marigold'
  expect(await codeOf(signUp(KNOWN))).toBe('user_exists')
  expect(await signUp({ email: ' Ada@Example.com ', password })).toEqual({
    ok: true,
    email: 'ada@example.com',
    resendSeconds: 4,
  })
  const email = 'ada@example.com'
  expect(await codeOf(signIn({ email, password }))).toBe('email_not_confirmed')
  expect(await codeOf(verifySignup({ email, token: '000000' }))).toBe('invalid_code')
  expect(service.getSocialSession()).toBeNull()

  const status = { signedIn: true, email, userId: 'fake-user-2', resendSeconds: 4 }
  expect(await verifySignup({ email, token: CODE })).toEqual({ ok: true, status })
  expect(service.getSocialSession()).toMatchObject({ userId: 'fake-user-2', fake: true })
  expect(service.getSyncSession()).toBeNull()
  expect(told.map(({ signedIn }) => signedIn)).toEqual([false, true])
})

it('stays signed in over a restart, and signs out for good', async () => {
  await (await start()).signIn(KNOWN)
  const { service, told } = await start()
  expect(told).toEqual([expect.objectContaining({ signedIn: true, email: KNOWN.email })])

  const order: string[] = []
  service.onBeforeSignOut(async () => void order.push(service.getSocialSession() ? 'in' : 'out'))
  service.onBeforeSignOut(() => Promise.reject(new Error('no')))
  service.onSessionChange(() => void order.push('changed'))
  expect(await service.signOut()).toMatchObject({ ok: true, status: { signedIn: false } })
  expect(order.slice(0, 2)).toEqual(['in', 'changed'])
  expect(existsSync(join(folder, 'auth-session.bin'))).toBe(false)
  expect((await (await start()).service.status()).signedIn).toBe(false)
})

describe('a forgotten password', () => {
  it('leaves the person signed out until there is a new one', async () => {
    const { service, told, codeOf, verifyRecovery, setNewPassword, signIn } = await start()
    expect(await verifyRecovery({ email: KNOWN.email, token: CODE })).toEqual({ ok: true })
    expect(service.getSocialSession()).toBeNull()
    expect(told).toHaveLength(1)
    expect(await codeOf(setNewPassword({ password: KNOWN.password }))).toBe('same_password')
    expect(await setNewPassword({ password: 'buttercup' })).toMatchObject({ status: { signedIn: true } })
    expect(service.getSocialSession()).not.toBeNull()
    expect(await codeOf(signIn(KNOWN))).toBe('invalid_credentials')
  })

  it('is still forgotten when the program ends before there is a new one', async () => {
    await (await start()).verifyRecovery({ email: KNOWN.email, token: CODE })
    const { service, told, signIn } = await start()
    expect(told).toEqual([expect.objectContaining({ signedIn: false })])
    await expect.poll(() => existsSync(join(folder, 'auth-session.bin'))).toBe(false)
    await signIn(KNOWN)
    expect(service.getSocialSession()).not.toBeNull()
  })

  it('does not stand in the way of a new account', async () => {
    const { signUp, verifyRecovery, verifySignup } = await start()
    await verifyRecovery({ email: KNOWN.email, token: CODE })
    const email = 'ada@example.com'
    await signUp({ email, password: 'marigold' })
    expect(await verifySignup({ email, token: CODE })).toMatchObject({ status: { signedIn: true, email } })
  })

  it('ends with a wrong code or a sign-in', async () => {
    const { service, codeOf, verifyRecovery, signIn } = await start()
    expect(await codeOf(verifyRecovery({ email: KNOWN.email, token: '000000' }))).toBe('invalid_code')
    await verifyRecovery({ email: KNOWN.email, token: CODE })
    await signIn(KNOWN)
    expect((await service.status()).signedIn).toBe(true)
    expect((await (await start()).service.status()).signedIn).toBe(true)
  })
})

it('tells all listeners, also after one that fails', async () => {
  const { service, told, signIn } = await start()
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const second = vi.fn()
  service.onSessionChange(() => {
    throw new Error('Boom')
  })
  service.onSessionChange(second)
  await signIn(KNOWN)
  await signIn(KNOWN)
  expect(second.mock.calls.length).toBeGreaterThan(1)
  expect(told).toHaveLength(2)
  expect(warn).toHaveBeenCalledWith('[auth] listener:', 'Boom')
  warn.mockRestore()
})

it.each([
  ['there is no hosted project', async () => null],
  ['its client fails', () => Promise.reject(new Error('no'))],
])('goes on without accounts when %s', async (_case, open) => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const service = new AccountService(open, () => {})
  expect(await service.status()).toEqual({ signedIn: false, email: null, userId: null, resendSeconds: 60 })
  expect(await service.operations.signIn(KNOWN)).toMatchObject({ error: { code: 'unavailable' } })
  expect(await service.signOut()).toMatchObject({ error: { code: 'unavailable' } })
  warn.mockRestore()
})
