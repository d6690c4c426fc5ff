/** The real cloud for tests: one runs for all of them, and every test makes accounts of its own. */
import { createClient, type SupabaseClient } from '@supabase/supabase-js'
import postgres, { type Sql } from 'postgres'
import { beforeAll, inject, onTestFinished } from 'vitest'
import { openCloudKeeper, type CloudAddresses } from './cloudKeeper.ts'

export type TestCloud = CloudAddresses & {
  /** The database itself, past every right: what a thief of the server would see. */
  readonly sql: Sql
}

let opened: Promise<TestCloud> | undefined

export const theCloud = (): Promise<TestCloud> =>
  (opened ??= (async () => {
    const answer = await fetch(inject('cloudKeeper'))
    if (!answer.ok) throw new Error(await answer.text())
    return withDatabase((await answer.json()) as CloudAddresses)
  })())

const withDatabase = (addresses: CloudAddresses): TestCloud => ({
  ...addresses,
  sql: postgres(addresses.database, { max: 8, idle_timeout: 1, onnotice: () => {} }),
})

/** A cloud of the test's own, for what must not happen to the others. Takes some seconds to start. */
export async function ownCloud(): Promise<TestCloud> {
  const keeper = await openCloudKeeper()
  onTestFinished(keeper.close)
  return withDatabase(await keeper.start())
}

// The first start installs and creates a database, which is no test's own time.
beforeAll(async () => void (await theCloud()), 180_000)

const NoLiveChanges = class {
  constructor() {
    throw new Error('Nothing here listens to live changes.')
  }
} as unknown as typeof WebSocket

/** A client as the application makes it, not signed in. `url` may lead through a network of `openNetwork`. */
export async function newClient(url?: string): Promise<SupabaseClient> {
  const cloud = await theCloud()
  return clientOf({ url: url ?? cloud.url, key: cloud.key })
}

const clientOf = ({ url, key }: Pick<TestCloud, 'url' | 'key'>): SupabaseClient =>
  createClient(url, key, {
    auth: { persistSession: false, autoRefreshToken: false, detectSessionInUrl: false },
    realtime: { transport: NoLiveChanges },
  })

/** The newest code mailed to an address. */
export async function mailedCode(email: string, cloud?: TestCloud): Promise<string> {
  const { sql } = cloud ?? (await theCloud())
  const [mail] = await sql`SELECT body FROM local.mails WHERE recipient = ${email} ORDER BY id DESC LIMIT 1`
  const code = /\b\d{6}\b/.exec(String(mail?.body))?.[0]
  if (!code) throw new Error(`No code was mailed to ${email}.`)
  return code
}

export const newEmail = (): string => `${crypto.randomUUID()}@example.test`

export type TestAccount = {
  readonly client: SupabaseClient
  readonly userId: string
  readonly email: string
  readonly password: string
}

/** A new account that has confirmed its address and is signed in. */
export async function newAccount(cloud?: TestCloud): Promise<TestAccount> {
  const client = cloud ? clientOf(cloud) : await newClient()
  const [email, password] = [newEmail(), 'a long enough password']
  const signUp = await client.auth.signUp({ email, password })
  if (signUp.error) throw signUp.error
  const { data, error } = await client.auth.verifyOtp({
    email,
    token: await mailedCode(email, cloud),
    type: 'signup',
  })
  if (error) throw error
  return { client, userId: data.user!.id, email, password }
}
