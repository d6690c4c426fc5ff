/** The few requests of the X protocol that the shell sends. */
declare module 'x11' {
  type Done<T = void> = (error: XError | null | undefined, answer: T) => void
  export type XError = Error & { readonly error?: number }
  export type XEvent = {
    readonly name: string
    readonly wid: number
    readonly wid1?: number
    readonly atom?: number
    readonly keycode?: number
    readonly buttons?: number
  }
  export type XClient = {
    on(name: 'event', listener: (event: XEvent) => void): void
    off(name: 'event', listener: (event: XEvent) => void): void
    on(name: 'error', listener: (error: XError) => void): void
    InternAtom(onlyIfExists: boolean, name: string, done: Done<number>): void
    GetProperty(
      remove: 0 | 1,
      window: number,
      name: number,
      type: number,
      offset: number,
      length: number,
      done: Done<{ readonly type: number; readonly data: Buffer }>,
    ): void
    ChangeProperty(
      mode: 0,
      window: number,
      name: number,
      type: number,
      units: 8 | 32,
      data: Buffer | number[],
    ): void
    SendClientMessage(
      destination: number,
      window: number,
      type: number,
      format: 32,
      data: readonly number[],
    ): void
    SendEvent(destination: number, propagate: 0, mask: number, event: object): void
    ChangeWindowAttributes(
      window: number,
      values: { readonly eventMask?: number; readonly backgroundPixel?: number },
    ): void
    MapWindow(window: number): void
    UnmapWindow(window: number): void
    ConfigureWindow(window: number, values: Partial<Record<'x' | 'y' | 'width' | 'height', number>>): void
    GetGeometry(window: number, done: Done<{ readonly width: number; readonly height: number }>): void
    TranslateCoordinates(
      from: number,
      to: number,
      x: number,
      y: number,
      done: Done<{ readonly destX: number; readonly destY: number }>,
    ): void
    QueryPointer(window: number, done: Done<{ readonly rootX: number; readonly rootY: number }>): void
    GetKeyboardMapping(first: number, count: number, done: Done<readonly (readonly number[])[]>): void
    GrabKey(
      window: number,
      ownerEvents: 0 | 1,
      modifiers: number,
      keycode: number,
      pointerMode: 1,
      keyboardMode: 1,
      done: Done,
    ): void
    UngrabKey(window: number, keycode: number, modifiers: number): void
    require(
      extension: 'xinerama',
      done: Done<{
        QueryScreens(
          done: Done<
            readonly {
              readonly x: number
              readonly y: number
              readonly width: number
              readonly height: number
            }[]
          >,
        ): void
      }>,
    ): void
    require(extension: 'xtest', done: Done<XTest>): void
    terminate(): void
  }
  /** Input as if it came from the user's own devices. */
  export type XTest = {
    readonly KeyPress: number
    readonly KeyRelease: number
    readonly ButtonPress: number
    readonly ButtonRelease: number
    readonly MotionNotify: number
    FakeInput(type: number, detail: number, delay: number, window: number, x: number, y: number): void
  }
  export type XDisplay = {
    readonly client: XClient
    readonly screen: readonly {
      readonly root: number
      readonly pixel_width: number
      readonly pixel_height: number
    }[]
    readonly min_keycode: number
    readonly max_keycode: number
  }
  const x11: {
    createClient(options: { readonly display: string }, done: Done<XDisplay>): void
    readonly keySyms: Readonly<Record<string, { readonly code: number } | undefined>>
  }
  export default x11
}
