/*
 * Keeps one random key in the desktop's secret service and builds a secret box from it. A session
 * is opened first, then the key is searched by its attributes, and it is either read or, when none
 * is found, created. Locked items and collections are unlocked on the way, which may prompt the
 * user. A refusal travels up as null, while a failing bus call rejects.
 */
import { randomBytes } from 'node:crypto'
import { Variant } from '@jellybrick/dbus-next'
import { createSecretBox } from '../../secretBox.ts'
import type { SecretBox } from '../../Shell.ts'
import { call, onSignal } from './sessionBus.ts'

const at = (path: string, spoken: string) => ({
  destination: 'org.freedesktop.secrets',
  path,
  interface: `org.freedesktop.Secret.${spoken}`,
})
const service = at('/org/freedesktop/secrets', 'Service')
const defaultCollection = '/org/freedesktop/secrets/aliases/default'
const nothing = '/'

/**
 * Later starts find the key by these pairs. After a change the search would miss it, and a new key
 * cannot open what the old one sealed.
 */
const attributes = { application: 'pellmora', purpose: 'secrets at rest' }

/** The keyring itself asks the user, who may take a while or say no. */
async function answered(prompt: string): Promise<boolean> {
  if (prompt === nothing) return true
  let hear = (_dismissed: boolean) => {}
  const dismissed = new Promise<boolean>((resolve) => (hear = resolve))
  // Listening starts before the prompt is shown, because the answer may overtake the reply to the
  // call.
  const stop = await onSignal<[boolean]>(
    'org.freedesktop.Secret.Prompt',
    'Completed',
    (path, isDismissed) => {
      // Prompts of other programs can be heard here too, so the path has to match.
      if (path === prompt) hear(isDismissed)
    },
  )
  await call(at(prompt, 'Prompt'), 'Prompt', 's', '')
  const isOpen = !(await dismissed)
  stop()
  return isOpen
}

async function unlock(path: string): Promise<boolean> {
  const [, prompt] = await call<[string[], string]>(service, 'Unlock', 'ao', [path])
  return answered(prompt)
}

type Secret = [session: string, parameters: Buffer, value: Buffer, kind: string]

async function storedKey(session: string): Promise<Buffer | null> {
  const [open, locked] = await call<[string[], string[]]>(service, 'SearchItems', 'a{ss}', attributes)
  const item = open[0] ?? locked[0]
  if (!item) return newKey(session)
  if (!open[0] && !(await unlock(item))) return null
  const [[, , key]] = await call<[Secret]>(at(item, 'Item'), 'GetSecret', 'o', session)
  return key
}

async function newKey(session: string): Promise<Buffer | null> {
  if (!(await unlock(defaultCollection))) return null
  const key = randomBytes(32)
  const properties = {
    'org.freedesktop.Secret.Item.Label': new Variant('s', 'Pellmora'),
    'org.freedesktop.Secret.Item.Attributes': new Variant('a{ss}', attributes),
  }
  const secret: Secret = [session, Buffer.alloc(0), key, 'application/octet-stream']
  const [, prompt] = await call<[string, string]>(
    at(defaultCollection, 'Collection'),
    'CreateItem',
    'a{sv}(oayays)b',
    properties,
    secret,
    true,
  )
  // Creating the item can need a prompt as well. If it is dismissed the key is not handed out,
  // since no later start would find it.
  return (await answered(prompt)) ? key : null
}

/** Seals with a key that the user's keyring keeps. Null when the user leaves the keyring locked. */
export async function openKeyring(): Promise<SecretBox | null> {
  const [, session] = await call<[Variant, string]>(
    service,
    'OpenSession',
    'sv',
    'plain',
    new Variant('s', ''),
  )
  const key = await storedKey(session)
  return key && createSecretBox(key)
}
