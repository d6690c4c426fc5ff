/**
 * A thread of its own for what Windows tells only a window: clicks on the tray icon and its menu, hotkeys, clicks on
 * notices. It waits in the system all the time, so commands come through a port that it reads when it is woken.
 */
import { readFileSync } from 'node:fs'
import { parentPort, receiveMessageOnPort, workerData } from 'node:worker_threads'
import koffi from 'koffi'
import { COMMANDS_WAIT, type Command, type LoopEvent, type LoopStart } from './loopMessages.ts'
import { bind, bringForward, postMessage, readPointer, type Handle } from './native.ts'

const { port, ended } = workerData as LoopStart
const tell = (event: LoopEvent) => parentPort!.postMessage(event)

const TRAY_EVENT = 0x8002
const HOTKEY = 0x312
const CLICKS = [0x202, 0x205]
const NOTICE_CLICK = 0x405

type Procedure = (window: Handle, message: number, w: Handle, l: Handle) => Handle
const procedure = koffi.proto(
  'intptr_t __stdcall Procedure(uintptr_t window, uint32_t message, uintptr_t w, intptr_t l)',
)
koffi.struct('WindowClass', {
  style: 'uint32_t',
  procedure: 'void *',
  classExtra: 'int',
  windowExtra: 'int',
  instance: 'uintptr_t',
  icon: 'uintptr_t',
  cursor: 'uintptr_t',
  brush: 'uintptr_t',
  menu: 'uintptr_t',
  name: 'str16',
})
koffi.struct('Message', {
  window: 'uintptr_t',
  message: 'uint32_t',
  w: 'uintptr_t',
  l: 'intptr_t',
  time: 'uint32_t',
  at: 'Point',
})
const text = (length: number) => koffi.array('char16_t', length, 'String')
const trayIcon = koffi.struct('TrayIcon', {
  size: 'uint32_t',
  window: 'uintptr_t',
  id: 'uint32_t',
  flags: 'uint32_t',
  event: 'uint32_t',
  icon: 'uintptr_t',
  tip: text(128),
  state: 'uint32_t',
  stateMask: 'uint32_t',
  body: text(256),
  version: 'uint32_t',
  title: text(64),
  noticeFlags: 'uint32_t',
  guid: koffi.array('uint8_t', 16),
  noticeIcon: 'uintptr_t',
})

const registerClass = bind<(kind: object) => number>(
  'user32',
  'uint16_t __stdcall RegisterClassW(WindowClass *kind)',
)
const createWindow = bind<(...values: (string | Handle)[]) => Handle>(
  'user32',
  'uintptr_t __stdcall CreateWindowExW(uint32_t more, str16 kind, str16 title, uint32_t style, int x, int y, int width, int height, uintptr_t parent, uintptr_t menu, uintptr_t instance, uintptr_t data)',
)
const answerAsUsual = bind<Procedure>(
  'user32',
  'intptr_t __stdcall DefWindowProcW(uintptr_t window, uint32_t message, uintptr_t w, intptr_t l)',
)
const nextMessage = bind<(message: object, window: Handle, first: number, last: number) => number>(
  'user32',
  'int __stdcall GetMessageW(_Out_ Message *message, uintptr_t window, uint32_t first, uint32_t last)',
)
const dispatch = bind<(message: object) => Handle>(
  'user32',
  'intptr_t __stdcall DispatchMessageW(Message *message)',
)
const messageNumber = bind<(name: string) => number>(
  'user32',
  'uint32_t __stdcall RegisterWindowMessageW(str16 name)',
)
const holdKey = bind<(window: Handle, id: number, modifiers: number, key: number) => boolean>(
  'user32',
  'bool __stdcall RegisterHotKey(uintptr_t window, int id, uint32_t modifiers, uint32_t key)',
)
const releaseKey = bind<(window: Handle, id: number) => boolean>(
  'user32',
  'bool __stdcall UnregisterHotKey(uintptr_t window, int id)',
)
const readIcon = bind<(...values: (Buffer | number | boolean)[]) => Handle>(
  'user32',
  'uintptr_t __stdcall CreateIconFromResourceEx(uint8_t *bytes, uint32_t length, bool icon, uint32_t version, int width, int height, uint32_t flags)',
)
const createMenu = bind<() => Handle>('user32', 'uintptr_t __stdcall CreatePopupMenu()')
const addEntry = bind<(menu: Handle, flags: number, id: number, label: string) => boolean>(
  'user32',
  'bool __stdcall AppendMenuW(uintptr_t menu, uint32_t flags, uintptr_t id, str16 label)',
)
const askMenu = bind<(...values: (Handle | null)[]) => number>(
  'user32',
  'int __stdcall TrackPopupMenu(uintptr_t menu, uint32_t flags, int x, int y, int reserved, uintptr_t window, void *rect)',
)
const changeTray = bind<(change: number, icon: object) => boolean>(
  'shell32',
  'bool __stdcall Shell_NotifyIconW(uint32_t change, TrayIcon *icon)',
)

let tray: { readonly icon: Handle; readonly tooltip: string; readonly menu: Handle } | null = null

const trayData = (more: object) => ({
  size: koffi.sizeof(trayIcon),
  window,
  id: 1,
  flags: 0,
  event: TRAY_EVENT,
  icon: tray?.icon ?? 0,
  tip: tray?.tooltip ?? '',
  state: 0,
  stateMask: 0,
  body: '',
  version: 0,
  title: '',
  noticeFlags: 0,
  guid: new Uint8Array(16),
  noticeIcon: 0,
  ...more,
})
const [ADD, CHANGE, REMOVE] = [0, 1, 2]
const WITH_EVENT_ICON_AND_TIP = 1 | 2 | 4
const addTray = () => tray && changeTray(ADD, trayData({ flags: WITH_EVENT_ICON_AND_TIP }))

/** The structure has room for so much, with a zero at the end. */
const fitting = (value: string, room: number) =>
  value.length < room ? value : `${value.slice(0, room - 2)}…`

let ending = false

function obey(command: Command): void {
  switch (command.kind) {
    case 'tray': {
      const picture = readFileSync(command.icon)
      const menu = createMenu()
      command.labels.forEach((label, index) => addEntry(menu, 0, index + 1, label))
      const icon = readIcon(picture, picture.length, true, 0x30000, 0, 0, 0)
      tray = { icon, tooltip: command.tooltip, menu }
      addTray()
      break
    }
    case 'hotkey':
      tell({
        kind: 'taken',
        id: command.id,
        taken: holdKey(window, command.id, command.modifiers, command.key),
      })
      break
    case 'release':
      releaseKey(window, command.id)
      break
    case 'notice': {
      const [title, body] = [fitting(command.title, 64), fitting(command.body, 256)]
      // The notice bears the tray's own picture.
      changeTray(CHANGE, trayData({ flags: 0x10, title, body, noticeFlags: 4, noticeIcon: tray?.icon ?? 0 }))
      break
    }
    case 'end':
      changeTray(REMOVE, trayData({}))
      ending = true
  }
}

function openMenu(menu: Handle): void {
  const at = readPointer()
  // A menu closes at a click elsewhere only when its window is in front; the message after it makes that sure.
  bringForward(window)
  const chosen = askMenu(menu, 0x100 | 0x2, at.x, at.y, 0, window, null)
  postMessage(window, 0, 0, 0)
  if (chosen) tell({ kind: 'menu', index: chosen - 1 })
}

/** The taskbar says so when it is new, and has then forgotten every icon. */
const taskbarIsNew = messageNumber('TaskbarCreated')

const hear: Procedure = (from, message, w, l) => {
  if (message === COMMANDS_WAIT)
    for (let next; (next = receiveMessageOnPort(port));) obey(next.message as Command)
  else if (message === HOTKEY) tell({ kind: 'hotkey', id: Number(w) })
  else if (message === taskbarIsNew) addTray()
  else if (message === TRAY_EVENT) {
    const event = Number(l) & 0xffff
    if (event === NOTICE_CLICK) tell({ kind: 'notice-click' })
    if (tray && CLICKS.includes(event)) openMenu(tray.menu)
  } else return answerAsUsual(from, message, w, l)
  return 0
}

registerClass({
  style: 0,
  procedure: koffi.register(hear, koffi.pointer(procedure)),
  classExtra: 0,
  windowExtra: 0,
  instance: 0,
  icon: 0,
  cursor: 0,
  brush: 0,
  menu: 0,
  name: 'PellmoraDesktop',
})
const window = createWindow(0, 'PellmoraDesktop', 'Pellmora', 0, 0, 0, 0, 0, 0, 0, 0, 0)
tell({ kind: 'up', window })

const message = {}
while (!ending && nextMessage(message, 0, 0, 0) > 0) dispatch(message)
port.close()
Atomics.store(ended, 0, 1)
Atomics.notify(ended, 0)
