/**
 * The Windows side of the shell on a desktop with a taskbar, used by keyboard and mouse. Runs in the Windows build of
 * Node.js under wine, see `scripts/testWindows.ts`. What it finds goes to a file: wine loses what is printed.
 */
import assert from 'node:assert/strict'
import { spawn } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { setTimeout as pause } from 'node:timers/promises'
import koffi from 'koffi'
import { bind, postMessage, type Handle } from '../../app/shell/windows/native.ts'
import { findWindow, takeWindow } from '../../app/shell/windows/nativeWindow.ts'
import { openWindowsDesktop } from '../../app/shell/windows/windowsDesktop.ts'

const [assets = '', results = ''] = process.argv.slice(2)

koffi.struct('Place', { left: 'int32_t', top: 'int32_t', right: 'int32_t', bottom: 'int32_t' })
type Place = { left: number; top: number; right: number; bottom: number }
const turnKey = bind<(key: number, scan: number, flags: number, more: number) => void>(
  'user32',
  'void __stdcall keybd_event(uint8_t key, uint8_t scan, uint32_t flags, uintptr_t more)',
)
const turnMouse = bind<(flags: number, x: number, y: number, data: number, more: number) => void>(
  'user32',
  'void __stdcall mouse_event(uint32_t flags, int x, int y, uint32_t data, uintptr_t more)',
)
const movePointer = bind<(x: number, y: number) => boolean>(
  'user32',
  'bool __stdcall SetCursorPos(int x, int y)',
)
const nextWindow = bind<(parent: Handle, after: Handle, kind: string, title: string | null) => Handle>(
  'user32',
  'uintptr_t __stdcall FindWindowExW(uintptr_t parent, uintptr_t after, str16 kind, str16 title)',
)
const isVisible = bind<(window: Handle) => boolean>(
  'user32',
  'bool __stdcall IsWindowVisible(uintptr_t window)',
)
const readPlace = bind<(window: Handle, place: object) => boolean>(
  'user32',
  'bool __stdcall GetWindowRect(uintptr_t window, _Out_ Place *place)',
)
const readStyle = bind<(window: Handle, which: number) => Handle>(
  'user32',
  'intptr_t __stdcall GetWindowLongPtrW(uintptr_t window, int which)',
)

const [CTRL, SHIFT, SPACE, ENTER, DOWN] = [0x11, 0x10, 0x20, 0x0d, 0x28]

function press(...keys: number[]): void {
  for (const key of keys) turnKey(key, 0, 0, 0)
  for (const key of keys.toReversed()) turnKey(key, 0, 2, 0)
}

/** A window of this class that the user sees. */
function seen(kind: string, title: string | null = null): Handle | null {
  let window: Handle = 0
  while ((window = nextWindow(0, window, kind, title))) if (isVisible(window)) return window
  return null
}

/** The newest icon stands at the right end of the taskbar. */
async function clickTray(): Promise<void> {
  const place: Partial<Place> = {}
  readPlace(seen('Shell_TrayWnd') ?? 0, place)
  movePointer((place.right ?? 0) - 10, (place.bottom ?? 0) - 10)
  await pause(100)
  turnMouse(2, 0, 0, 0, 0)
  turnMouse(4, 0, 0, 0, 0)
}

const WAIT_MS = 20_000

/** Asks, and acts again now and then, until there is an answer: a busy machine loses a key or a click. */
async function until<T>(what: string, ask: () => T | null | false, act?: () => unknown): Promise<T> {
  const start = Date.now()
  while (Date.now() - start < WAIT_MS) {
    await act?.()
    for (let tries = 0; tries < 20; tries++) {
      const answer = ask()
      if (answer) return answer
      await pause(50)
    }
  }
  throw new Error(`${what}: nothing after ${WAIT_MS / 1000} seconds`)
}

const command = ['C:\\Program Files\\nodejs\\node.exe', 'C:\\Pellmora\\main.js']
const desktop = await openWindowsDesktop({ assets, command })
const happened: string[] = []
const hears = (what: string) => () => void happened.push(what)

const checks: Readonly<Record<string, () => Promise<void>>> = {
  'the tray icon opens its menu, and an entry does its work': async () => {
    desktop.createTray({
      tooltip: 'Pellmora',
      entries: [
        { label: 'Show App', action: hears('show') },
        { label: 'Quit', action: hears('quit') },
      ],
    })
    await until('the menu', () => seen('#32768'), clickTray)
    press(DOWN)
    press(DOWN)
    press(ENTER)
    await until('the entry', () => happened.includes('quit'))
  },
  'a hotkey is heard from anywhere, and a taken one is refused': async () => {
    const keys = 'CommandOrControl+Shift+Space'
    assert.equal(await desktop.registerHotkey(keys, hears('hotkey')), true)
    assert.equal(await desktop.registerHotkey(keys, hears('second')), false)
    await until(
      'the hotkey',
      () => happened.includes('hotkey'),
      () => press(CTRL, SHIFT, SPACE),
    )
    await desktop.releaseHotkeys()
    assert.equal(await desktop.registerHotkey(keys, hears('third')), true)
    await desktop.releaseHotkeys()
    assert.equal(await desktop.registerHotkey('Hyper+K', hears('none')), false)
  },
  'a notice appears and answers a click': async () => {
    // The icon's own name looks the same while the pointer rests on it.
    movePointer(0, 0)
    await until('an empty desktop', () => !seen('tooltips_class32'))
    desktop.showNotice({ title: 'Tea', body: 'Ready – ü 😀' }, hears('notice'))
    await until('the notice', () => seen('tooltips_class32'))
    // This desktop tells nobody of a click on it; Windows says it so.
    const [TRAY_EVENT, NOTICE_CLICK] = [0x8002, 0x405]
    postMessage(nextWindow(0, 0, 'PellmoraDesktop', null), TRAY_EVENT, 1, NOTICE_CLICK)
    await until('the click', () => happened.includes('notice'))
  },
  'a file dialog begins in its folder, and takes every name': async () => {
    const asked = desktop.askSavePath({
      defaultPath: 'C:\\users\\Public\\Don’t: forget – ü',
      filters: [{ name: 'Markdown', extensions: ['md'] }],
    })
    let path: string | null = null
    void asked.then((answer) => (path = answer))
    await until('the dialog', () => seen('#32770', 'Pellmora'))
    await until(
      'the answer',
      () => path,
      () => press(ENTER),
    )
    assert.equal(path, 'C:\\users\\Public\\Don’t  forget – ü.md')
  },
  'start with the system is switched on and off': async () => {
    assert.equal(await desktop.launchAtLogin.enabled(), false)
    await desktop.launchAtLogin.set(true)
    assert.equal(await desktop.launchAtLogin.enabled(), true)
    await desktop.launchAtLogin.set(false)
    assert.equal(await desktop.launchAtLogin.enabled(), false)
  },
  'a secret opens again, and only unchanged': async () => {
    const box = (await desktop.secrets())!
    const sealed = box.encrypt('tökén')
    assert.equal(box.decrypt(sealed), 'tökén')
    assert.throws(() => box.decrypt(sealed.subarray(0, -1)))
  },
  'a floating window stays on top and out of the taskbar, and really hides': async () => {
    const notepad = spawn('notepad.exe')
    try {
      const window = await findWindow('Notepad')
      assert(window)
      const floating = takeWindow(window, { resizable: false, taskbar: false, alwaysOnTop: true })
      const [onTop, tool, sizes] = [0x8, 0x80, 0x70000]
      assert.equal(Number(readStyle(window, -20)) & (onTop | tool), onTop | tool)
      assert.equal(Number(readStyle(window, -16)) & sizes, 0)
      floating.hide()
      assert.equal(isVisible(window), false)
      floating.show(true)
      assert.equal(isVisible(window), true)
    } finally {
      notepad.kill()
    }
  },
  'the work area leaves out the taskbar': async () => {
    const area = (await desktop.workArea('pointer'))!
    assert.equal(area.width, 1000)
    assert(area.height < 700, `it is ${area.height} high`)
  },
}

// Where this process dies or hangs, what it did not get to has failed.
const errors = new Map<string, string | undefined>(
  Object.keys(checks).map((name) => [name, 'It did not come to an end.']),
)
const writeResults = () =>
  writeFileSync(results, JSON.stringify([...errors].map(([name, error]) => ({ name, error }))))

writeResults()
for (const [name, check] of Object.entries(checks)) {
  const error = await check().then(
    () => undefined,
    (failure: unknown) => (failure instanceof Error ? failure.stack : String(failure)),
  )
  errors.set(name, error)
  writeResults()
}
// Must end although a thread still waits in the system.
process.exit(0)
