import { execFile } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { createSecretBox } from '../secretBox.ts'
import type { SecretBox } from '../Shell.ts'

const entry = '-a pellmora -s Pellmora'

/** The command comes through the input: arguments can be read by every program. */
const security = (command: string): Promise<string> =>
  new Promise((resolve, reject) => {
    const helper = execFile('security', ['-i'], (error, output) =>
      error ? reject(error) : resolve(output.trim()),
    )
    // One that ends before it has read tells so above.
    helper.stdin?.on('error', () => {}).end(`${command}\n`)
  })

const readKey = async () => {
  const key = Buffer.from(await security(`find-generic-password ${entry} -w`).catch(() => ''), 'hex')
  return key.length === 32 ? key : null
}

/** Seals with a key that the user's keychain keeps. */
export async function openKeychain(): Promise<SecretBox | null> {
  const known = await readKey()
  if (known) return createSecretBox(known)
  await security(`add-generic-password ${entry} -w ${randomBytes(32).toString('hex')}`).catch(() => '')
  // Only a key that is really kept opens anything after a restart.
  const kept = await readKey()
  return kept && createSecretBox(kept)
}
