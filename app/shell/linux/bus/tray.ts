/*
 * Puts an icon into the panel by acting as a service on the session bus: the panel reads the
 * properties and the menu from here and sends the clicks back. Both are built once from the
 * options. The handler and the bus name are in place before the panel hears of them, so its first
 * questions find an answer. Registration runs each time a program takes the watcher's name, which
 * brings the icon back after a panel restarts.
 */
import { Message, Variant } from '@jellybrick/dbus-next'
import type { TrayOptions } from '../../Shell.ts'
import { call, openBus, whenever } from './sessionBus.ts'

const panel = {
  destination: 'org.kde.StatusNotifierWatcher',
  path: '/StatusNotifierWatcher',
  interface: 'org.kde.StatusNotifierWatcher',
}
const itemPath = '/StatusNotifierItem'
const menuPath = '/Menu'

type Properties = Readonly<Record<string, Variant>>
const text = (value: string) => new Variant('s', value)

/** A panel reads the pictures of the window icon with their bytes the other way round. */
function readPictures(file: Buffer): (readonly [width: number, height: number, pixels: Buffer])[] {
  const pictures: (readonly [number, number, Buffer])[] = []
  for (let start = 0; start < file.length;) {
    const [width, height] = [file.readUInt32LE(start), file.readUInt32LE(start + 4)]
    // Pictures lie one after another, each with 8 bytes of size and 4 bytes per pixel. One of 48
    // by 48 at offset 0 ends at 8 + 9216 = 9224, where the next one starts.
    const end = start + 8 + width * height * 4
    // Buffer.from copies the pixels, so the swap in place leaves the caller's buffer as it was;
    // the windows take their icon from it too.
    pictures.push([width, height, Buffer.from(file.subarray(start + 8, end)).swap32()])
    start = end
  }
  return pictures
}

/** An icon in the panel with a menu, which the panel asks for over the bus and draws itself. */
export async function showTray({ tooltip, entries }: TrayOptions, icon: Buffer): Promise<void> {
  const item: Properties = {
    Category: text('ApplicationStatus'),
    Id: text('pellmora'),
    Title: text(tooltip),
    Status: text('Active'),
    IconName: text(''),
    IconPixmap: new Variant('a(iiay)', readPictures(icon)),
    ToolTip: new Variant('(sa(iiay)ss)', ['', [], tooltip, '']),
    ItemIsMenu: new Variant('b', true),
    Menu: new Variant('o', menuPath),
  }
  const menu: Properties = {
    Version: new Variant('u', 3),
    Status: text('normal'),
    TextDirection: text('ltr'),
    IconThemePath: new Variant('as', []),
  }
  /** Row 0 is the menu itself. */
  const row = (id: number): Properties =>
    id === 0 ? { 'children-display': text('submenu') } : { label: text(entries[id - 1]?.label ?? '') }
  // Entries count from 1 because 0 is taken by the menu: row 2 shows and runs entries[1].
  const rows = entries.map((_entry, index) => index + 1)
  const choose = ([id, event]: readonly [number, string, ...unknown[]]) => {
    // Panels report other events too, such as hovering. A number without an entry does nothing.
    if (event === 'clicked') entries[id - 1]?.action()
  }

  type Answer = readonly [signature: string, ...body: unknown[]]
  // Both objects share one table of methods, so the interface in the question decides whose
  // properties are meant.
  const propertiesOf = (spoken: unknown) => (spoken === 'com.canonical.dbusmenu' ? menu : item)
  const methods: Readonly<Record<string, (...body: never[]) => Answer>> = {
    GetAll: (spoken: string) => ['a{sv}', propertiesOf(spoken)],
    Get: (spoken: string, name: string) => ['v', propertiesOf(spoken)[name] ?? text('')],
    // The revision can stay at 1 because the menu does not change after it is built. The whole
    // menu is answered, whatever part was asked for.
    GetLayout: () => [
      'u(ia{sv}av)',
      1,
      [0, row(0), rows.map((id) => new Variant('(ia{sv}av)', [id, row(id), []]))],
    ],
    GetGroupProperties: (ids: number[]) => [
      'a(ia{sv})',
      (ids.length > 0 ? ids : [0, ...rows]).map((id) => [id, row(id)]),
    ],
    GetProperty: (id: number, name: string) => ['v', row(id)[name] ?? text('')],
    Event: (...event: [number, string]) => {
      choose(event)
      return ['']
    },
    EventGroup: (events: [number, string][]) => {
      events.forEach(choose)
      return ['ai', []]
    },
    // False tells the panel that its copy of the menu is still current.
    AboutToShow: () => ['b', false],
    AboutToShowGroup: () => ['aiai', [], []],
  }

  const bus = await openBus()
  bus.addMethodHandler((message) => {
    const answer = [itemPath, menuPath].includes(message.path) ? methods[message.member] : undefined
    // False leaves the call to the other handlers and the library.
    if (!answer) return false
    const [signature, ...body] = answer(...(message.body as never[]))
    bus.send(Message.newMethodReturn(message, signature, body))
    return true
  })
  const name = `org.kde.StatusNotifierItem-${process.pid}-1`
  await bus.requestName(name)
  // An application that starts with the system is often there before the panel.
  await whenever(panel.destination, () => {
    call(panel, 'RegisterStatusNotifierItem', 's', name).catch((error: Error) =>
      console.warn('Tray icon: off,', error.message),
    )
  })
}
