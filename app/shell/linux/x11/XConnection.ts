/*
 * Wraps one connection to the X server, with promises for its callbacks and listeners that can be
 * taken off again. Properties are addressed by name; the names are turned into atoms, which are
 * remembered per connection. Requests made through the private ask reject when the server reports
 * an error. Those that are merely sent, such as mapping or configuring a window, return no result,
 * and their errors end in the listener set up by the constructor.
 */
import x11, { type XClient, type XDisplay, type XEvent } from 'x11'
import type { Bounds } from '../../Shell.ts'

/**
 * Event bits of the X protocol, joined with "|": structure and property together are 0x420000.
 */
const mask = { structure: 0x20000, substructure: 0x80000, redirect: 0x100000, property: 0x400000 }

/** The X server in promises, with the property and message shapes that window managers speak. */
export class XConnection {
  readonly root: number
  private readonly client: XClient
  private readonly atoms = new Map<string, Promise<number>>()

  private constructor(private readonly display: XDisplay) {
    this.client = display.client
    this.root = display.screen[0]!.root
    // A window can go at any moment; a request about it then fails, and nothing is lost.
    this.client.on('error', () => {})
    // A later event mask for the same window replaces this one, so listening for more on the root
    // has to include this bit again.
    this.client.ChangeWindowAttributes(this.root, { eventMask: mask.property })
  }

  static open(display: string): Promise<XConnection> {
    return new Promise((resolve, reject) => {
      x11.createClient({ display }, (error, opened) =>
        error ? reject(error) : resolve(new XConnection(opened)),
      )
    })
  }

  /** Answers what ends the listening. */
  onEvent(listener: (event: XEvent) => void): () => void {
    this.client.on('event', listener)
    return () => this.client.off('event', listener)
  }

  atom(name: string): Promise<number> {
    const known = this.atoms.get(name)
    if (known) return known
    // False has the server create the atom when it does not know the name yet.
    const asked = this.ask<number>((done) => this.client.InternAtom(false, name, done))
    // The promise is stored rather than its number, so callers that overlap share one request.
    this.atoms.set(name, asked)
    return asked
  }

  async text(window: number, name: string): Promise<string> {
    return (await this.property(window, name)).toString('utf8')
  }

  async numbers(window: number, name: string): Promise<number[]> {
    const data = await this.property(window, name)
    // Only whole 32-bit values count: 10 bytes give 10 >> 2 = 2 numbers. A property that is not
    // set has no data and gives an empty list.
    return Array.from({ length: data.length >> 2 }, (_, index) => data.readUInt32LE(index * 4))
  }

  async setNumbers(window: number, name: string, type: string, values: number[]): Promise<void> {
    // Mode 0 replaces the old value instead of adding to it.
    this.client.ChangeProperty(0, window, await this.atom(name), await this.atom(type), 32, values)
  }

  async setBytes(window: number, name: string, type: string, units: 8 | 32, data: Buffer): Promise<void> {
    this.client.ChangeProperty(0, window, await this.atom(name), await this.atom(type), units, data)
  }

  async setText(window: number, name: string, type: string, text: string): Promise<void> {
    await this.setBytes(window, name, type, 8, Buffer.from(text))
  }

  /** Asks the window manager for something about a window. */
  async tellManager(window: number, type: string, data: readonly number[]): Promise<void> {
    // The message is sent to the root, where the window manager listens, and carries the window
    // that is meant.
    this.client.SendClientMessage(this.root, window, await this.atom(type), 32, data)
  }

  watch(window: number): void {
    // The events asked for here, such as moves, resizes and property changes, arrive through
    // onEvent.
    this.client.ChangeWindowAttributes(window, { eventMask: mask.property | mask.structure })
  }

  /** What the server paints wherever the window's own program has not drawn yet. */
  setBackground(window: number, color: number): void {
    this.client.ChangeWindowAttributes(window, { backgroundPixel: color })
  }

  map(window: number): void {
    this.client.MapWindow(window)
  }

  /** Takes a window off the screen; without the second message a manager may think it is only minimised. */
  withdraw(window: number): void {
    this.client.UnmapWindow(window)
    // The masks pick the receivers: clients that selected these events on the root, as a window
    // manager does.
    this.client.SendEvent(this.root, 0, mask.substructure | mask.redirect, {
      name: 'UnmapNotify',
      event: this.root,
      wid: window,
      fromConfigure: 0,
    })
  }

  /**
   * Fields that are left out keep their value, so x and y alone move the window without resizing
   * it.
   */
  configure(window: number, bounds: Partial<Bounds>): void {
    this.client.ConfigureWindow(window, bounds)
  }

  async bounds(window: number): Promise<Bounds> {
    // The position in GetGeometry is relative to the parent, which can be a frame of the window
    // manager. Translating the window's own corner 0, 0 to the root gives its place on the screen.
    const [{ width, height }, { destX, destY }] = await Promise.all([
      this.ask<{ width: number; height: number }>((done) => this.client.GetGeometry(window, done)),
      this.ask<{ destX: number; destY: number }>((done) =>
        this.client.TranslateCoordinates(window, this.root, 0, 0, done),
      ),
    ])
    return { x: destX, y: destY, width, height }
  }

  async pointer(): Promise<{ readonly x: number; readonly y: number }> {
    const { rootX, rootY } = await this.ask<{ rootX: number; rootY: number }>((done) =>
      this.client.QueryPointer(this.root, done),
    )
    return { x: rootX, y: rootY }
  }

  async screens(): Promise<readonly Bounds[]> {
    const { pixel_width: width, pixel_height: height } = this.display.screen[0]!
    // Stands in as a single screen when Xinerama is missing, fails or lists none.
    const whole = [{ x: 0, y: 0, width, height }]
    const found = await new Promise<readonly Bounds[]>((resolve) =>
      this.client.require('xinerama', (error, extension) => {
        if (error) resolve(whole)
        else extension.QueryScreens((failed, screens) => resolve(failed ? whole : screens))
      }),
    )
    return found.length > 0 ? found : whole
  }

  async keycodeOf(keysym: number): Promise<number | null> {
    const { min_keycode: first, max_keycode: last } = this.display
    const rows = await this.ask<readonly (readonly number[])[]>((done) =>
      this.client.GetKeyboardMapping(first, last - first + 1, done),
    )
    // The first row belongs to the lowest keycode: if that is 8, row 30 is keycode 38. A row lists
    // the symbols of one key under its modifiers, so a match in any column counts.
    const index = rows.findIndex((row) => row.includes(keysym))
    return index < 0 ? null : first + index
  }

  /**
   * A refused grab, for instance when another program holds the combination, resolves to false
   * instead of rejecting.
   */
  grabKey(keycode: number, modifiers: number): Promise<boolean> {
    return new Promise((resolve) =>
      this.client.GrabKey(this.root, 1, modifiers, keycode, 1, 1, (error) => {
        resolve(!error)
        return true
      }),
    )
  }

  /**
   * Keycode and modifiers must be those of the grab, since the server keeps every combination
   * separately.
   */
  releaseKey(keycode: number, modifiers: number): void {
    this.client.UngrabKey(this.root, keycode, modifiers)
  }

  close(): void {
    this.client.terminate()
  }

  /**
   * Type 0 accepts a property of whatever type. The length counts 32-bit units, so one read brings
   * at most 4096 * 4 = 16384 bytes.
   */
  private async property(window: number, name: string): Promise<Buffer> {
    const atom = await this.atom(name)
    return (
      await this.ask<{ data: Buffer }>((done) => this.client.GetProperty(0, window, atom, 0, 0, 4096, done))
    ).data
  }

  private ask<T>(send: (done: (error: Error | null | undefined, answer: T) => void) => void): Promise<T> {
    return new Promise((resolve, reject) =>
      send((error, answer) => {
        if (error) reject(error)
        else resolve(answer)
        // Tells the library that the error is dealt with, so it does not reach the shared error
        // listener as well.
        return true
      }),
    )
  }
}
