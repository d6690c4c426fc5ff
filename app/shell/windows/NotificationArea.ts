import { MessageChannel, Worker } from 'node:worker_threads'
import { readAccelerator, sumOf } from '../accelerator.ts'
import type { Notice, TrayOptions } from '../Shell.ts'
import { COMMANDS_WAIT, type Command, type LoopEvent, type LoopStart } from './loopMessages.ts'
import { bind, postMessage, type Handle } from './native.ts'

const END_WAIT_MS = 1000

/** Held down, a hotkey counts once. */
const NO_REPEAT = 0x4000
const modifierBits = { alt: 1, control: 2, shift: 4, super: 8 }

const namedKeys: Readonly<Record<string, number>> = {
  backspace: 0x08,
  tab: 0x09,
  return: 0x0d,
  escape: 0x1b,
  pageup: 0x21,
  pagedown: 0x22,
  end: 0x23,
  home: 0x24,
  left: 0x25,
  up: 0x26,
  right: 0x27,
  down: 0x28,
  insert: 0x2d,
  delete: 0x2e,
}

const keyOfCharacter = bind<(character: number) => number>(
  'user32',
  'int16_t __stdcall VkKeyScanW(uint16_t character)',
)

/** Null for a character that the user's keyboard does not have. */
function keyNumber(key: string): number | null {
  if (key.length > 1) return namedKeys[key] ?? 0x6f + Number(key.slice(1))
  const found = keyOfCharacter(key.charCodeAt(0))
  return found === -1 ? null : found & 0xff
}

/** Tray icon, hotkeys and notices, over a thread that starts with the first of them. */
export class NotificationArea {
  private loop: Promise<(command: Command) => void> | null = null
  private readonly hotkeys = new Map<number, () => void>()
  private readonly answers = new Map<number, (taken: boolean) => void>()
  private chooseEntry = (_index: number) => {}
  private clickNotice = () => {}
  private lastId = 0

  constructor(private readonly icon: string) {}

  async showTray({ tooltip, entries }: TrayOptions): Promise<void> {
    this.chooseEntry = (index) => entries[index]?.action()
    await this.send({ kind: 'tray', icon: this.icon, tooltip, labels: entries.map(({ label }) => label) })
  }

  async showNotice(notice: Notice, onClick: () => void): Promise<void> {
    this.clickNotice = onClick
    await this.send({ kind: 'notice', ...notice })
  }

  async registerHotkey(text: string, action: () => void): Promise<boolean> {
    const accelerator = readAccelerator(text)
    const key = accelerator && keyNumber(accelerator.key)
    if (!accelerator || key === null) return false
    const id = ++this.lastId
    const answer = new Promise<boolean>((resolve) => this.answers.set(id, resolve))
    const modifiers = sumOf(accelerator.modifiers, modifierBits) | NO_REPEAT
    await this.send({ kind: 'hotkey', id, modifiers, key })
    const taken = await answer
    if (taken) this.hotkeys.set(id, action)
    return taken
  }

  async releaseHotkeys(): Promise<void> {
    for (const id of this.hotkeys.keys()) await this.send({ kind: 'release', id })
    this.hotkeys.clear()
  }

  private async send(command: Command): Promise<void> {
    this.loop ??= this.start()
    ;(await this.loop)(command)
  }

  private start(): Promise<(command: Command) => void> {
    const { port1: own, port2: port } = new MessageChannel()
    const ended = new Int32Array(new SharedArrayBuffer(4))
    const workerData: LoopStart = { port, ended }
    const worker = new Worker(new URL('./messageLoop.js', import.meta.url), {
      workerData,
      transferList: [port],
    })
    worker.unref()
    own.unref()
    return new Promise((resolve, reject) => {
      worker.on('error', reject)
      worker.on('message', (event: LoopEvent) => {
        if (event.kind === 'up') resolve(this.sender(event.window, own, ended))
        else this.hear(event)
      })
    })
  }

  private sender(window: Handle, own: MessageChannel['port1'], ended: Int32Array) {
    const send = (command: Command) => {
      own.postMessage(command)
      postMessage(window, COMMANDS_WAIT, 0, 0)
    }
    // The process cannot end while a thread of it waits in the system.
    process.on('exit', () => {
      send({ kind: 'end' })
      Atomics.wait(ended, 0, 0, END_WAIT_MS)
    })
    return send
  }

  private hear(event: Exclude<LoopEvent, { kind: 'up' }>): void {
    if (event.kind === 'menu') this.chooseEntry(event.index)
    else if (event.kind === 'notice-click') this.clickNotice()
    else if (event.kind === 'hotkey') this.hotkeys.get(event.id)?.()
    else {
      this.answers.get(event.id)?.(event.taken)
      this.answers.delete(event.id)
    }
  }
}
