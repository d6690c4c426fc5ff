import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { mailedCode, newAccount, newEmail, theCloud } from '../../tests/cloud.ts'
import { openNetwork } from '../../tests/network.ts'
import { createSecretBox } from '../shell/secretBox.ts'
import { AccountService } from './AccountService.ts'
import { makeReal } from './hostedBackend.ts'
import { makeStorage } from './sessionStorage.ts'

const secrets = createSecretBox(Buffer.alloc(32, 1))
let folder: string
const sessionFile = () => join(folder, 'auth-session.bin')

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'accounts-'))
  // The client tells the log of every request that fails.
  vi.spyOn(console, 'error').mockReturnValue()
})
afterEach(() => {
  vi.restoreAllMocks()
  rmSync(folder, { recursive: true })
})

/** A PC whose requests go through a network of its own; each start of the program uses the same folder. */
async function openPc() {
  const { key } = await theCloud()
  const network = await openNetwork()
  const start = async () => {
    const storage = makeStorage(folder, secrets)
    const told: boolean[] = []
    const service = new AccountService(
      async () => ({ storage, start: await makeReal({ url: network.url, key }, storage) }),
      ({ signedIn }) => void told.push(signedIn),
    )
    await service.known
    return { service, told, ...service.operations }
  }
  return { network, start }
}

const signedIn = { ok: true, status: { signedIn: true } }
const refused = (code: string) => ({ ok: false, error: { code } })

it('makes an account with a mailed code and stays signed in without a network', async () => {
  const { network, start } = await openPc()
  const { service, signUp, signIn, verifySignup } = await start()
  const account = { email: newEmail(), password: 'marigold' }
  expect(await signUp(account)).toMatchObject({ ok: true, resendSeconds: 60 })
  expect(await signIn(account)).toMatchObject(refused('email_not_confirmed'))
  const { email } = account
  const token = await mailedCode(email)
  const wrong = token === '111111' ? '222222' : '111111'
  expect(await verifySignup({ email, token: wrong })).toMatchObject(refused('invalid_code'))
  expect(await verifySignup({ email, token })).toMatchObject(signedIn)
  expect((await service.getSyncSession()?.client.rpc('sync_pull', { since: {}, lim: 1 }))?.error).toBeNull()
  expect(readFileSync(sessionFile(), 'utf8')).not.toContain(email)

  network.turn('offline')
  const later = await start()
  expect(later.service.getSyncSession()).toMatchObject({ email })
  expect(await later.service.signOut()).toMatchObject({ ok: true, status: { signedIn: false } })
  expect(existsSync(sessionFile())).toBe(false)
})

it('refuses a second account of the same address', async () => {
  const { start } = await openPc()
  const { email } = await newAccount()
  expect(await (await start()).signUp({ email, password: 'marigold' })).toMatchObject(refused('user_exists'))
})

it('needs a new password after the mailed code, also when the program ends in between', async () => {
  const { start } = await openPc()
  const { email, password } = await newAccount()
  const first = await start()
  expect(await first.forgot({ email: ` ${email.toUpperCase()}` })).toMatchObject({ email })
  expect(await first.verifyRecovery({ email, token: await mailedCode(email) })).toEqual({ ok: true })
  expect(first.service.getSyncSession()).toBeNull()

  const second = await start()
  expect([second.told, second.service.getSyncSession()]).toEqual([[false], null])
  await expect.poll(() => existsSync(sessionFile())).toBe(false)
  await second.forgot({ email })
  await second.verifyRecovery({ email, token: await mailedCode(email) })
  expect(await second.setNewPassword({ password })).toMatchObject(refused('same_password'))
  expect(await second.setNewPassword({ password: 'buttercup' })).toMatchObject(signedIn)
  expect(second.told).toEqual([false, true])
  await second.service.signOut()
  expect(await second.signIn({ email, password })).toMatchObject(refused('invalid_credentials'))
  expect(await second.signIn({ email, password: 'buttercup' })).toMatchObject(signedIn)
})

it('takes a new password whose answer got lost for saved', async () => {
  const { network, start } = await openPc()
  const { email } = await newAccount()
  const { forgot, verifyRecovery, setNewPassword } = await start()
  await forgot({ email })
  await verifyRecovery({ email, token: await mailedCode(email) })
  network.turn('answers-lost', { only: /PUT/ })
  expect(await setNewPassword({ password: 'buttercup' })).toMatchObject(refused('offline'))
  network.turn('fine')
  expect(await setNewPassword({ password: 'buttercup' })).toMatchObject(signedIn)
})

it('keeps the session while the cloud fails, and ends it when the cloud has', async () => {
  const { network, start } = await openPc()
  const account = await newAccount()
  const { service, told, signIn } = await start()
  await signIn(account)
  const refresh = () => service.getSyncSession()!.client.auth.refreshSession()

  network.turn('paused', { only: /token/, times: 1 })
  expect((await refresh()).error).toBeNull()
  expect(told).toEqual([false, true])

  await account.client.auth.signOut({ scope: 'global' })
  await refresh()
  expect(told).toEqual([false, true, false])
  expect(service.getSyncSession()).toBeNull()
})

it('does not come back with a token that arrives after the sign-out', async () => {
  const { network, start } = await openPc()
  const [account, next] = [await newAccount(), await newAccount()]
  const { service, told, signIn } = await start()
  await signIn(account)
  network.turn({ slow: 400 }, { only: /token/ })
  const { client } = service.getSyncSession()!
  const late = client.auth.refreshSession()
  await service.signOut()
  network.turn('fine')
  await signIn(next)
  await late
  expect(told).toEqual([false, true, false, true])
  expect(service.getSyncSession()).toMatchObject({ userId: next.userId })
  expect((await client.auth.getSession()).data.session).toBeNull()
  expect((await start()).service.getSyncSession()).toMatchObject({ userId: next.userId })
})

it('asks for no new token at every request when the clock is wrong', async () => {
  const { network, start } = await openPc()
  network.clockAhead = 5 * 3600_000
  const account = await newAccount()
  const { service, signIn } = await start()
  await signIn(account)
  network.requests.length = 0
  for (let call = 0; call < 3; call++)
    await service.getSyncSession()!.client.rpc('sync_pull', { since: {}, lim: 1 })
  expect(network.requests.map(({ name }) => name)).toEqual(Array(3).fill('POST /rest/v1/rpc/sync_pull'))
})
