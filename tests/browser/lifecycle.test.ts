/*
 * Starts the built application, then closes, stops, kills or restarts it from outside and looks at
 * what is left for the user. The first group shares one running application, and its order
 * matters: the last test there kills the browser, so nothing can follow it. The later tests each
 * bring up their own process and clean up through `withApp` or `onTestFinished`. Results are read
 * from exit codes, the log, the desktop's list of windows and, once the application has ended, the
 * database file itself.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { afterAll, beforeAll, describe, expect, onTestFinished, test } from 'vitest'
import { openDesktop } from './desktop.ts'
import { eventually } from './eventually.ts'
import { builtMain, launchApp, removeFolder, type RunningApp } from './launchApp.ts'
import { browserOf, childrenOf, commandOf } from './processes.ts'
import { openVirtualDisplay } from './virtualDisplay.ts'

/**
 * The three callers let the application end inside `work`, so in a passing test `close` comes
 * after the process is gone; when `work` throws, it ends the one still running. A launch that
 * fails has nothing to close and passes its error straight on.
 */
async function withApp(work: (app: RunningApp) => Promise<void>): Promise<void> {
  const app = await launchApp()
  try {
    await work(app)
  } finally {
    await app.close()
  }
}

/**
 * Goes to the file because the page that could answer a query has ended by the time this is
 * called. `pluck` gives bare values, so one saved note reads as ['Safe'] and not as a list of row
 * objects.
 */
const notesIn = (app: RunningApp) => {
  const store = new Database(join(app.userData, 'productivity.db'), { readonly: true })
  const titles = store.prepare('SELECT title FROM notes').pluck().all()
  store.close()
  return titles
}

describe('a running application', () => {
  let app: RunningApp
  beforeAll(async () => {
    app = await launchApp()
  })
  // `app` is undefined when the launch itself failed; the `?.` then keeps a second error from
  // covering the first.
  afterAll(() => app?.close())

  test('a second start brings the first window forward and ends', async () => {
    const desktop = await openDesktop(app.display)
    await app.page.evaluate(() => window.AppBridge!.minimizeApp())
    // The desktop has to report the window as minimized before the second start. Otherwise the
    // later check for `minimized: false` could pass on a window that never went down.
    await eventually(async () =>
      expect((await desktop.windows()).Pellmora).toMatchObject({ minimized: true }),
    )
    // `startAgain` resolves to the exit code of the second process: 0 when the first one took
    // over, 1 when it gave no answer, as in the test with SIGSTOP.
    expect(await app.startAgain()).toBe(0)
    await eventually(async () =>
      expect((await desktop.windows()).Pellmora).toMatchObject({ minimized: false, focused: true }),
    )
    desktop.close()
  })

  test('two starts at the same moment open one application', async () => {
    // The socket of the running one is gone, as for a start that has not got to it yet.
    const socket = join(app.userData, 'instance.sock')
    // Renaming leaves the listening socket alive and takes away just its name, so the first
    // application can be reached again once the name is back. The timer must be set before
    // `startAgain` is awaited, for the name returns after 500 ms while the second start is still
    // trying.
    renameSync(socket, `${socket}.away`)
    setTimeout(() => renameSync(`${socket}.away`, socket), 500)
    expect(await app.startAgain()).toBe(0)
    // An answer from the first page shows that it kept its process and its database through the
    // meeting.
    expect(await app.page.evaluate(() => window.AppBridge!.dbQuery('SELECT 1 AS one'))).toEqual([{ one: 1 }])
  })

  test('a second start says so and ends when the first one hangs', async () => {
    // SIGSTOP freezes the process without ending it: the socket is still there, but nobody answers
    // on it.
    process.kill(app.processId, 'SIGSTOP')
    // Registered before the checks, so that the process wakes up even if one of them fails; the
    // next test and `afterAll` need it running.
    onTestFinished(() => void process.kill(app.processId, 'SIGCONT'))
    expect(await app.startAgain()).toBe(1)
    expect(app.log()).toContain('does not answer')
  })

  test('when the browser dies the application ends, and what was saved is there', async () => {
    await app.page.evaluate(() =>
      window.AppBridge!.dbQuery("INSERT INTO notes (id, title) VALUES ('1', 'Safe')"),
    )
    // The insert above was awaited, so the row was confirmed before the browser dies. The main
    // process survives this signal and has to notice the loss by itself, which it reports with
    // exit code 1.
    process.kill(browserOf(app), 'SIGKILL')
    expect(await app.ended).toBe(1)
    expect(notesIn(app)).toEqual(['Safe'])
  })
})

test('a promise that fails unheard is logged and ends nothing', async () => {
  // Node splits NODE_OPTIONS at spaces, so this script must contain none. It is imported ahead of
  // the application's own code and rejects a promise without a handler whenever SIGUSR2 arrives.
  const fails = "process.on('SIGUSR2',()=>{Promise.reject(Error('Unheard'))})"
  const app = await launchApp({ env: { NODE_OPTIONS: `--import=data:text/javascript,${fails}` } })
  onTestFinished(() => app.close())
  process.kill(app.processId, 'SIGUSR2')
  await eventually(() => expect(app.log()).toContain('Unheard'))
  // The log alone would not show that the process survived the rejection; a query that still gets
  // its answer does.
  expect(await app.page.evaluate(() => window.AppBridge!.dbQuery('SELECT 1 AS one'))).toEqual([{ one: 1 }])
})

test('closing the window lets the page save what was just typed', () =>
  withApp(async (app) => {
    await app.page.evaluate(() => {
      const field = document.createElement('input')
      field.id = 'typed'
      document.body.prepend(field)
      // The write starts 200 ms after the page hears that it is hidden, and the field is read at
      // that moment. An application that ended as soon as its window closed would lose the row.
      window.AppBridge!.onAppHidden(() => {
        setTimeout(
          () =>
            void window.AppBridge!.dbQuery("INSERT INTO notes (id, title) VALUES ('1', ?)", [field.value]),
          200,
        )
      })
      field.focus()
    })
    await app.page.keyboard.type('Late')
    const desktop = await openDesktop(app.display)
    await desktop.pressClose('Pellmora')
    // The file may be read only after the end, when the delayed insert has had its chance.
    expect(await app.ended).toBe(0)
    expect(notesIn(app)).toEqual(['Late'])
    desktop.close()
  }))

test('a tag that is being typed stays with its diary entry, and one press closes the window', async () => {
  // Three starts share this folder. The first leaves `choir` unconfirmed and closes; the second
  // must find it, sets a PIN, and leaves `plums` behind when minimized and `rain` when closed; the
  // third must find `rain` after unlocking.
  const userData = mkdtempSync(join(tmpdir(), 'pellmora-tags-'))
  // Vitest runs these callbacks in reverse order, so the folder goes last, after the applications
  // registered later have closed.
  onTestFinished(() => removeFolder(userData))
  const open = async () => {
    const app = await launchApp({ userData })
    onTestFinished(() => app.close())
    const { page } = app
    const see = (selector: string) => page.waitForSelector(selector)
    const press = (name: string) => page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
    return {
      ...app,
      see,
      press,
      typeTag: async (tag: string) => {
        await page.evaluate(() => void (location.hash = '#/diary?new=free'))
        await see('.ProseMirror:focus')
        await press('More tags')
        // The keyboard writes to whatever has the focus, so each step waits for `:focus` before
        // typing. No Enter follows the tag: it stays half entered on purpose.
        await see('[aria-label="Add your own tag"]:focus')
        await page.keyboard.type(tag)
      },
      unlock: async () => {
        await page.evaluate(() => void (location.hash = '#/diary'))
        await see('::-p-text(Your diary is locked)')
        await page.keyboard.type('2468')
        await page.keyboard.press('Enter')
      },
      closeWindow: async () => {
        const desktop = await openDesktop(app.display)
        await desktop.pressClose('Pellmora')
        // One press has to be enough. Were the window held open by the unfinished tag, this would
        // wait for an end that does not come.
        expect(await app.ended).toBe(0)
        desktop.close()
      },
    }
  }
  const first = await open()
  await first.typeTag('choir')
  await first.closeWindow()

  const second = await open()
  await second.page.evaluate(() => void (location.hash = '#/diary'))
  await second.see('aside ::-p-text(#choir)')
  await second.press('Protect')
  await second.press('Choose a PIN')
  for (const field of ['PIN', 'Repeat PIN'])
    await second.page.locator(`::-p-aria([name="${field}"])`).fill('2468')
  await second.page.keyboard.press('Enter')
  await second.page.locator('::-p-text(I saved my recovery code)').click()
  await second.press('Done')
  await second.typeTag('plums')
  // The application keeps running here. It is minimized and fetched back by a second start, and
  // `unlock` then expects to meet the locked diary.
  await second.page.evaluate(() => window.AppBridge!.minimizeApp())
  await second.startAgain()
  await second.unlock()
  await second.see('aside ::-p-text(#plums)')
  await second.typeTag('rain')
  await second.closeWindow()

  const third = await open()
  await third.unlock()
  await third.see('aside ::-p-text(#rain)')
})

test('words that could not be saved keep the window open until their writer gives them up', () =>
  withApp(async (app) => {
    const { page } = app
    // The statement travels as an argument because the function runs inside the page, where the
    // variables of this test do not exist.
    const run = (sql: string) => page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
    await run("INSERT INTO notes (id, title, created_at, updated_at) VALUES ('n', 'Plums', '2026', '2026')")
    await page.evaluate(() => void (location.hash = '#/notes'))
    await page.locator('main ::-p-text(Plums)').click()
    await page.locator('.ProseMirror').click()
    // As on a full disk.
    const full = "CREATE TRIGGER full BEFORE UPDATE ON notes BEGIN SELECT RAISE(ABORT, 'full'); END"
    // The trigger refuses updates of notes and nothing else: the note can still be read and
    // opened, but saving the typed words fails.
    await run(full)
    await page.keyboard.type('Last words')
    const desktop = await openDesktop(app.display)
    await desktop.pressClose('Pellmora')
    await page.waitForSelector('::-p-text(Close without your last words?)')
    await eventually(async () =>
      expect((await desktop.windows()).Pellmora).toMatchObject({ minimized: false, focused: true }),
    )
    await page.locator('::-p-text(Stay)').click()

    // Nothing is typed between `Stay` and the check, so the words that arrive in the table must
    // come from what the page kept after the refused save.
    await run('DROP TRIGGER full')
    await expect.poll(() => run('SELECT plain_text FROM notes')).toEqual([{ plain_text: 'Last words' }])
    // Saving fails once more, this time to take the other answer: the window closes with code 0
    // although ` and more` was never written.
    await run(full)
    await page.locator('.ProseMirror').click()
    await page.keyboard.type(' and more')
    await desktop.pressClose('Pellmora')
    await page.locator('::-p-text(Close and lose them)').click()
    expect(await app.ended).toBe(0)
    desktop.close()
  }))

test.each(['SIGHUP', 'SIGKILL'] as const)('after %s no helper and no browser stays behind', (signal) =>
  withApp(async (app) => {
    // A notice waits for its click, for hours if need be; only an end in order can take it away.
    if (signal !== 'SIGKILL')
      await app.page.evaluate(() => window.AppBridge!.sendNotification({ title: 'Tea', body: 'Ready' }))
    // The list must be taken before the signal, since the children of a process can't be found
    // through it once it has ended.
    const helpers = childrenOf(app)
    process.kill(app.processId, signal)
    // SIGKILL can't be handled, so the process has no exit code of its own and `null` is reported;
    // after SIGHUP it ends in order with 0.
    expect(await app.ended).toBe(signal === 'SIGKILL' ? null : 0)
    // Children may outlive their parent for a moment, hence the repeated look. A process without a
    // command drops out of the list, so an empty list means that none is left.
    await eventually(() => expect(helpers.map(commandOf).filter(Boolean)).toEqual([]))
  }),
)

test('a start renews the entry with which the system starts the application', async () => {
  const config = mkdtempSync(join(tmpdir(), 'pellmora-config-'))
  const entry = join(config, 'autostart', 'pellmora.desktop')
  mkdirSync(join(config, 'autostart'))
  // The entry names a program that does not exist, so the path expected at the end can't have been
  // there from the beginning.
  writeFileSync(entry, '[Desktop Entry]\nExec=/gone/node main.js --at-login\n')
  const display = await openVirtualDisplay()
  // Simulation leaves the system's entries alone.
  const real = spawn(process.execPath, [builtMain()], {
    env: {
      ...process.env,
      PELLMORA_TEST: '',
      PELLMORA_USER_DATA: '',
      XDG_CONFIG_HOME: config,
      DISPLAY: display.name,
    },
    stdio: 'ignore',
  })
  // Listening starts right after the spawn, so an early exit is caught too and the clean-up does
  // not wait for an event that has passed.
  const ended = once(real, 'exit')
  // The order counts: the process must have ended before its display and its configuration folder
  // are taken away.
  onTestFinished(async () => {
    real.kill('SIGTERM')
    await ended
    display.close()
    removeFolder(config)
  })
  // The application was started with this very Node binary, so the renewed entry has to name it in
  // place of /gone/node.
  await expect.poll(() => readFileSync(entry, 'utf8')).toContain(process.execPath)
})
