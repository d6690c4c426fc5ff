// Runs in osascript: an icon with a menu in the menu bar, or one hotkey. Says on its output what the user chose, a line each.
ObjC.import('Cocoa')
ObjC.bindFunction('getppid', ['int', []])
ObjC.bindFunction('GetApplicationEventTarget', ['void *', []])
// The two halves of a hotkey's id travel in one register, so one number stands for both.
ObjC.bindFunction('RegisterEventHotKey', [
  'int',
  ['unsigned int', 'unsigned int', 'unsigned long long', 'void *', 'unsigned int', 'void **'],
])

const ACCESSORY = 1
const SYSTEM_DEFINED = 14
const HOTKEY_PRESSED = 6
const UTF8 = 4

function say(text) {
  const line = $(`${text}\n`).dataUsingEncoding(UTF8)
  $.NSFileHandle.fileHandleWithStandardOutput.writeData(line)
}

/** An item that nothing holds leaves the menu bar. */
let item = null

function showMenu({ icon, tooltip, labels }) {
  ObjC.registerSubclass({
    name: 'PellmoraMenu',
    methods: {
      'choose:': { types: ['void', ['id']], implementation: (entry) => say(Number(entry.tag)) },
    },
  })
  const target = $.PellmoraMenu.alloc.init
  const menu = $.NSMenu.alloc.init
  labels.forEach((label, index) => {
    const entry = $.NSMenuItem.alloc.initWithTitleActionKeyEquivalent(label, 'choose:', '')
    entry.target = target
    entry.tag = index
    menu.addItem(entry)
  })
  const image = $.NSImage.alloc.initWithContentsOfFile(icon)
  image.size = $.NSMakeSize(18, 18)
  item = $.NSStatusBar.systemStatusBar.statusItemWithLength(-1)
  item.button.image = image
  item.button.toolTip = tooltip
  item.menu = menu
}

/** False when another program holds it. */
const holdKey = ({ key, modifiers }) =>
  $.RegisterEventHotKey(key, modifiers, 1, $.GetApplicationEventTarget(), 0, Ref()) === 0

// oxlint-disable-next-line no-unused-vars
function run([request]) {
  const { tray, hotkey } = JSON.parse(request)
  const app = $.NSApplication.sharedApplication
  app.setActivationPolicy(ACCESSORY)
  void app.finishLaunching
  if (tray) showMenu(tray)
  if (hotkey) {
    const taken = holdKey(hotkey)
    say(taken ? 'taken' : 'refused')
    if (!taken) return
  }
  const parent = $.getppid()
  while ($.getppid() === parent) {
    const soon = $.NSDate.dateWithTimeIntervalSinceNow(1)
    const event = app.nextEventMatchingMaskUntilDateInModeDequeue(
      0xffffffff,
      soon,
      $.NSDefaultRunLoopMode,
      true,
    )
    if (event.isNil()) continue
    if (Number(event.type) === SYSTEM_DEFINED && Number(event.subtype) === HOTKEY_PRESSED) say('pressed')
    else app.sendEvent(event)
  }
}
