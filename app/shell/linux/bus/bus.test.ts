/*
 * Runs the tray, notices, file dialogs and keyring against a private session bus, on which each
 * test plays the desktop's side itself. The code under test shares one connection that opens on
 * first use, so the bus has to stand, with its address in the environment, before the first call.
 * The tests share that bus as well, each playing a different service name on it. Signals arrive in
 * their own time, so a test polls for their effect or awaits a promise that depends on them.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { Variant } from '@jellybrick/dbus-next'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { openKeyring } from './keyring.ts'
import { showNotice } from './notices.ts'
import { askSavePath, hasPortal } from './portalDialogs.ts'
import { openTestBus, type Answer } from './testBus.ts'
import { showTray } from './tray.ts'

/**
 * A limit for polling, not a pause: waiting ends as soon as the expectation holds.
 */
const BUSY_MACHINE_MS = 20_000

let bus: Awaited<ReturnType<typeof openTestBus>>
beforeAll(async () => {
  bus = await openTestBus()
})
// When the bus failed to open, there is nothing to close.
afterAll(() => bus?.close())

test('a panel that comes late still gets the icon, draws its menu and reports a click', async () => {
  const chosen: string[] = []
  const entries = ['Show App', 'Quit'].map((label) => ({ label, action: () => void chosen.push(label) }))
  // Nobody owns the watcher's name yet, so the registration has to wait for the panel that is
  // played below.
  await showTray({ tooltip: 'Pellmora', entries }, readFileSync('app/assets/window.icon'))

  let item = ''
  const panel = await bus.play('org.kde.StatusNotifierWatcher', (method, [name]) => {
    if (method !== 'RegisterStatusNotifierItem') return undefined
    item = name as string
    return ['']
  })
  await vi.waitFor(() => expect(item).not.toBe(''), BUSY_MACHINE_MS)
  const [properties] = (await panel.ask(
    item,
    '/StatusNotifierItem',
    'org.freedesktop.DBus.Properties',
    'GetAll',
    's',
    'org.kde.StatusNotifierItem',
  )) as [Record<string, Variant>]
  expect(properties.Menu?.value).toBe('/Menu')
  // Opaque pixels begin with their alpha.
  const [[width, height, pixels]] = properties.IconPixmap!.value as [[number, number, Buffer]]
  expect([width, height, pixels.length]).toEqual([48, 48, 48 * 48 * 4])
  // The pixel in row 24 and column 24 starts at byte (24 * 48 + 24) * 4 = 4704, near the middle of
  // the picture.
  expect(pixels[(24 * 48 + 24) * 4]).toBe(255)

  const menu = 'com.canonical.dbusmenu'
  // The layout is a revision followed by row 0, whose third part holds the entries, each wrapped
  // in a variant.
  const [, [, , rows]] = (await panel.ask(item, '/Menu', menu, 'GetLayout', 'iias', 0, -1, [])) as [
    number,
    [number, unknown, Variant<[number, Record<string, Variant>]>[]],
  ]
  // An event names its row by number, so the number is looked up by the label first; Quit is row 2
  // here.
  const quit = rows.map(({ value }) => value).find(([, row]) => row.label?.value === 'Quit')!
  await panel.ask(item, '/Menu', menu, 'Event', 'isvu', quit[0], 'clicked', new Variant('s', ''), 0)
  expect(chosen).toEqual(['Quit'])
})

test('a notice shows what the user typed as it is, and its click reaches the right one', async () => {
  const texts: string[] = []
  const service = 'org.freedesktop.Notifications'
  const notices = await bus.play(service, (method, body) => {
    if (method === 'Notify') texts.push(body[4] as string)
    // The reply is the id of the notice. The text is already pushed, so the first notice gets 1
    // and the second gets 2.
    return method === 'Notify' ? ['u', texts.length] : undefined
  })
  const clicked: string[] = []
  for (const body of ['1 < 2 & <b>3</b>', 'Tea'])
    await showNotice({ title: 'Task', body }, '', () => void clicked.push(body))
  expect(texts).toEqual(['1 &lt; 2 &amp; &lt;b>3&lt;/b>', 'Tea'])
  // Id 1 belongs to the first notice, so the callback of the second must stay silent.
  notices.signal(`/org/freedesktop/Notifications`, service, 'ActionInvoked', 'us', 1, 'default')
  await vi.waitFor(() => expect(clicked).toEqual(['1 < 2 & <b>3</b>']), BUSY_MACHINE_MS)
})

test('a name without its extension never replaces a file unasked', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'pellmora-portal-'))
  writeFileSync(join(folder, 'Plan.md'), '')
  const offered: string[] = []
  const request = '/org/freedesktop/portal/desktop/request/1'
  const portal = await bus.play('org.freedesktop.portal.Desktop', (method, body) => {
    // This is the version that hasPortal asks for; a reply of any kind counts as a portal.
    if (method === 'Get') return ['v', new Variant('u', 3)]
    if (method !== 'SaveFile') return undefined
    const name = (body[2] as Record<string, Variant<string>>).current_name!.value
    offered.push(name)
    // The user takes the name that is offered; the answer overtakes that of the call.
    const uris = new Variant('as', [pathToFileURL(join(folder, name)).href])
    portal.signal(request, 'org.freedesktop.portal.Request', 'Response', 'ua{sv}', 0, { uris })
    return ['o', request]
  })
  expect(await hasPortal()).toBe(true)
  const filters = [{ name: 'Markdown', extensions: ['md'] }]
  expect(await askSavePath({ defaultPath: join(folder, 'Plan'), filters }, '')).toBe(join(folder, 'Plan.md'))
  // Plan.md exists already, so the name Plan is not simply completed: the dialog comes a second
  // time and offers the full name.
  expect(offered).toEqual(['Plan', 'Plan.md'])
  rmSync(folder, { recursive: true })
  expect(existsSync(folder)).toBe(false)
})

test('the keyring is unlocked by the user, and keeps one key for every start', async () => {
  let stored: unknown[] | null = null
  let unlocked = false
  let refuses = true
  const prompt = '/org/freedesktop/secrets/prompt/1'
  const item = '/org/freedesktop/secrets/collection/login/1'
  const answers: Record<string, (body: readonly unknown[]) => Answer> = {
    OpenSession: () => ['vo', new Variant('s', ''), '/session'],
    // Unlocked items come in the first list and locked ones in the second; with nothing stored,
    // both are empty.
    SearchItems: () => ['aoao', stored && unlocked ? [item] : [], stored && !unlocked ? [item] : []],
    // The path "/" says that no prompt is needed.
    Unlock: () => ['aoo', [], unlocked ? '/' : prompt],
    Prompt: () => {
      unlocked = !refuses
      // The signal leaves before the reply to Prompt does, so the keyring code must be listening
      // before it calls.
      keyring.signal(
        prompt,
        'org.freedesktop.Secret.Prompt',
        'Completed',
        'bv',
        refuses,
        new Variant('s', ''),
      )
      return ['']
    },
    CreateItem: ([, secret]) => {
      stored = secret as unknown[]
      return ['oo', item, '/']
    },
    GetSecret: () => ['(oayays)', stored],
  }
  const keyring = await bus.play('org.freedesktop.secrets', (method, body) => answers[method]?.(body))

  expect(await openKeyring()).toBeNull()
  expect(stored).toBeNull()
  refuses = false
  const sealed = (await openKeyring())!.encrypt('token')
  // Locked again, the stored key has to come back through a prompt and GetSecret. A freshly made
  // key could not open the sealed text.
  unlocked = false
  expect((await openKeyring())!.decrypt(sealed)).toBe('token')
})
