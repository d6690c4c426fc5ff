/*
 * Types into the real note editor through the browser's keyboard and compares the resulting HTML.
 * One note in one application serves all the tests; each starts with `begin`, which replaces the
 * text and sets the caret, and `written` reads the result back without the parts that merely serve
 * the drawing. A table covers the keys, and the tests after it cover drawings, the block menu, the
 * toolbar, tasks, changes from elsewhere and pasted files.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp

beforeAll(async () => {
  app = await launchApp()
  await app.page.evaluate(async () => {
    await window.AppBridge!.dbQuery("INSERT INTO notes (id, title, content) VALUES ('a', 'Keys', '<p>x</p>')")
    location.hash = '#/notes?note=a'
  })
  // `begin` and `written` reach the editor through this element, so it has to exist before the
  // first test.
  await app.page.waitForSelector('.ProseMirror')
})
afterAll(() => app?.close())

type Shown = { readonly editor: import('@tiptap/core').Editor }

/** Puts the caret where the "|" stands. */
const begin = (html: string) =>
  app.page.evaluate((text) => {
    // Tiptap hangs its editor on the element it edits, which gives the test the same object that
    // the page uses.
    const { editor } = document.querySelector('.ProseMirror') as unknown as Shown
    editor.commands.setContent(text)
    let caret = 1
    // Positions count through the whole document. In '<p>two|</p>' the text begins at 1 and the
    // mark is its fourth character, so the caret is 4; the mark from 4 to 5 is then deleted and
    // the caret set to 4. The text must contain a mark, or the character at position 1 would go
    // instead.
    editor.state.doc.descendants((node, at) => {
      if (node.text?.includes('|')) caret = at + node.text.indexOf('|')
    })
    editor
      .chain()
      .deleteRange({ from: caret, to: caret + 1 })
      .setTextSelection(caret)
      .run()
    // Without the focus the keys that follow would not reach the text.
    editor.view.focus()
  }, html)

/** The text without what only says how it is drawn. */
const written = () =>
  app.page.evaluate(() => {
    const { editor } = document.querySelector('.ProseMirror') as unknown as Shown
    // Labels, `rel`, `data-type` and the image data are dropped, so the expected texts in the
    // table stay short. `data-checked` remains, because it tells whether a task is ticked.
    return editor
      .getHTML()
      .replace(/<label>.*?<\/label>| (?:rel|data-type)="[^"]*"/g, '')
      .replace(/base64,[^"]+/, '')
  })

const press = async (keys: string) => {
  // The last name is the key, those before it are held: 'Control+Shift+Home' holds Shift and
  // Control, presses Home and releases both.
  const [key, ...held] = keys.split('+').toReversed()
  for (const name of held) await app.page.keyboard.down(name as 'Control')
  await app.page.keyboard.press(key as 'Enter')
  for (const name of held) await app.page.keyboard.up(name as 'Control')
}

/**
 * Used for input and, with the mark removed, for the expected output: the list must come back
 * exactly as it was.
 */
const two = '<ul><li><p>one</p></li><li><p>two|</p></li></ul>'
/**
 * Opens a checklist with one task and leaves the closing tags to the caller. The `data-type`
 * attributes tell the editor that this is no ordinary list; `written` removes them again.
 */
const tick = (checked: boolean) =>
  `<ul data-type="taskList"><li data-type="taskItem" data-checked="${checked}">`

// Each row gives a name, the text with its caret, the input in order and the expected text. A
// piece in braces is one key press, anything else is typed letter by letter. Tab has several
// outcomes here: it nests a list item, writes a tab into a paragraph or heading and two spaces
// into code.
test.each<[name: string, before: string, typed: readonly string[], after: string]>([
  ['Tab nests', two, ['{Tab}'], '<ul><li><p>one</p><ul><li><p>two</p></li></ul></li></ul>'],
  ['Shift+Tab takes it back', two, ['{Tab}', '{Shift+Tab}'], two.replace('|', '')],
  [
    'a first point cannot nest',
    '<ul><li><p>a|</p></li></ul>',
    ['{Tab}', ' b'],
    '<ul><li><p>a b</p></li></ul>',
  ],
  [
    'the beginning is that of the words, also behind the box of a task',
    `${tick(false)}<p>milk|</p></li></ul>`,
    ['{Control+Home}', 'oat '],
    '<ul><li data-checked="false"><div><p>oat milk</p></div></li></ul>',
  ],
  ['Tab writes its space', '<p>a|</p>', ['{Tab}', 'b c'], '<p>a\tb c</p>'],
  ['and takes it back', '<h2>a|</h2>', ['{Tab}', '{Shift+Tab}', '{Shift+Tab}', ' b'], '<h2>a b</h2>'],
  [
    'code has its own',
    '<pre><code>a\nb|</code></pre>',
    ['{Home}', '{Tab}'],
    '<pre><code>a\n  b</code></pre><p></p>',
  ],
  [
    'selected lines move in as they are',
    '<blockquote><p>a<br>b</p></blockquote><pre><code>c</code></pre><p>d|</p>',
    ['{Control+Shift+Home}', '{Tab}'],
    '<blockquote><p>\ta<br>\tb</p></blockquote><pre><code>  c</code></pre><p>\td</p>',
  ],
  [
    'and out again',
    '<p>a<br>b</p><ul><li><p>c</p></li></ul><p>d|</p>',
    ['{Control+Shift+Home}', '{Tab}', '{Tab}', '{Shift+Tab}', '{Shift+Tab}'],
    '<p>a<br>b</p><ul><li><p>c</p></li></ul><p>d</p>',
  ],
  [
    'Escape closes a menu before it lets Tab go',
    '<p>|</p>',
    ['/h', '{Escape}', '{Tab}', 'a'],
    '<p>/h\ta</p>',
  ],
  [
    'a year and a date begin no list',
    '<p>|</p>',
    ['1986. A good year', '{Enter}', '27. December', '{Enter}', '1. one', '{Enter}', 'two'],
    '<p>1986. A good year</p><p>27. December</p><ol><li><p>one</p></li><li><p>two</p></li></ol>',
  ],
  ['two Enters leave a list', two, ['{Enter}', '{Enter}', 'on'], `${two.replace('|', '')}<p>on</p>`],
  ['a heading becomes text first', '<p>a</p><h2>|b</h2>', ['{Backspace}'], '<p>a</p><p>b</p>'],
  ['and then joins the line above', '<p>a</p><h2>|b</h2>', ['{Backspace}', '{Backspace}'], '<p>ab</p>'],
  [
    'Ctrl+Enter ticks',
    `${tick(false)}<p>a|</p></li></ul>`,
    ['{Control+Enter}'],
    '<ul><li data-checked="true"><div><p>a</p></div></li></ul>',
  ],
  [
    'a checklist as elsewhere',
    '<p>|</p>',
    ['- [x] a'],
    '<ul><li data-checked="true"><div><p>a</p></div></li></ul>',
  ],
  [
    'addresses, not file names',
    '<p>|</p>',
    ['main.py, www.a.org/b. me@a.org '],
    '<p>main.py, <a href="https://www.a.org/b">www.a.org/b</a>. <a href="mailto:me@a.org">me@a.org</a> </p>',
  ],
  [
    'nothing typed behind a link belongs to it',
    '<p><a href="https://a.org">a</a>|</p>',
    ['b'],
    '<p><a href="https://a.org">a</a>b</p>',
  ],
  [
    'a slash between words is one',
    '<p>|</p>',
    ['yes / no', '{Enter}', 'Plan A / B', '{Enter}', '1 / 2', '{Enter}'],
    '<p>yes / no</p><p>Plan A / B</p><p>1 / 2</p><p></p>',
  ],
  [
    'a menu without an entry leaves every key to the text',
    '<p>a</p><p>|</p>',
    ['/zz', '{ArrowUp}', 'b'],
    '<p>ab</p><p>/zz</p>',
  ],
  [
    'a caret that only passes by opens no menu',
    '<p>km /h</p><p>|a</p>',
    ['{ArrowLeft}', '{Enter}', 'b'],
    '<p>km /h</p><p>b</p><p>a</p>',
  ],
  [
    'Ctrl+K links what is selected',
    '<p>word|</p>',
    ['{Shift+Home}', '{Control+k}', 'a.org', '{Enter}'],
    '<p><a href="https://a.org">word</a></p>',
  ],
])('keys: %s', async (_, before, typed, after) => {
  await begin(before)
  for (const text of typed) {
    // The braces are cut off for `press`, so '{Shift+Tab}' arrives there as 'Shift+Tab'.
    await (text.startsWith('{') ? press(text.slice(1, -1)) : app.page.keyboard.type(text))
    // No hand is faster than what it sees.
    await app.page.evaluate(() => new Promise(requestAnimationFrame))
  }
  await expect.poll(written).toBe(after)
})

test('a cleared drawing comes back into the text, also once its dialog is closed', async () => {
  await begin('<p>a|</p>')
  const { page } = app
  await page.locator('[aria-label^="Sketch: draw"]').click()
  // A press on the canvas leaves a stroke, which gives Clear something to remove.
  await page.locator('[role=dialog] canvas').click()
  await page.locator('[role=dialog] [aria-label="Clear"]').click()
  await page.locator('[role=dialog] ::-p-text(Done)').click()
  await expect.poll(written).toContain('data-strokes="[]"')
  // The dialog is closed by now, so this is the Undo of the text. It has to bring the strokes
  // back, recognized by their points.
  await page.locator('::-p-aria([name="Undo"][role="button"])').click()
  await expect.poll(written).toContain('points')
})

test('the block menu leaves the written line free, and goes when the text is left', async () => {
  const { page } = app
  const menu = '[role=listbox][aria-label="Insert block"]'
  // Once the caret stands in the first line and once below forty others, where there may be no
  // room beneath it for the menu.
  for (const lines of [0, 40]) {
    await begin(`${'<p>a</p>'.repeat(lines)}<p>|</p>`)
    await page.keyboard.type('/')
    await page.waitForSelector(menu)
    const [line, box] = await page.evaluate((selector) => {
      const { top, bottom } = getSelection()!.getRangeAt(0).getBoundingClientRect()
      const around = document.querySelector(selector)!.getBoundingClientRect()
      return [
        { top, bottom },
        { top: around.top, bottom: around.bottom },
      ]
    }, menu)
    // The menu may open on either side of the line, wholly below or wholly above it, but must not
    // cover it.
    expect(box!.top >= line!.bottom || box!.bottom <= line!.top).toBe(true)
    await page.locator('[aria-label="Title"]').click()
    await page.waitForSelector(menu, { hidden: true })
  }
})

test('typing goes on behind a drawing and never takes its place', async () => {
  const { page } = app
  // The figure's markup is replaced by a word, so that just its place among the paragraphs is
  // compared.
  const shape = async () => (await written()).replace(/<figure.*?<\/figure>/g, '(drawing)')
  const draw = async () => {
    await page.locator('[role=dialog] canvas').click()
    await page.locator('[role=dialog] ::-p-text(Done)').click()
    // Typing may begin only when the dialog is gone, or the keys would not go to the text.
    await page.waitForSelector('[role=dialog]', { hidden: true })
  }
  await begin('<p>a|</p>')
  await page.locator('[aria-label^="Sketch: draw"]').click()
  await draw()
  await page.keyboard.type('new')
  await expect.poll(shape).toBe('<p>a</p>(drawing)<p>new</p>')

  await page.locator('.ProseMirror ::-p-text(Edit sketch)').click()
  await draw()
  await page.keyboard.type('changed, ')
  await expect.poll(shape).toBe('<p>a</p>(drawing)<p>changed, new</p>')

  // A press on the picture selects it, and typing would normally replace what is selected. The
  // words must land in a new paragraph behind it instead.
  await page.locator('.ProseMirror img[alt="Sketch"]').click()
  await page.keyboard.type('pressed')
  await expect.poll(shape).toBe('<p>a</p>(drawing)<p>pressed</p><p>changed, new</p>')

  // With a heading next, the typed word must get a paragraph of its own and not slip into the
  // heading.
  await begin('<p>a|</p><h2>Plan</h2>')
  await page.locator('[aria-label^="Sketch: draw"]').click()
  await draw()
  await page.keyboard.type('new')
  await expect.poll(shape).toBe('<p>a</p>(drawing)<p>new</p><h2>Plan</h2>')
})

test('no button of the toolbar takes selected words away', async () => {
  const { page } = app
  // The names come from the toolbar itself, so a new button is tested without a change here. Those
  // whose names begin with Undo, Redo, Link or Sketch are left out.
  const tools = await page.$$eval('[aria-label="Formatting"] button', (buttons) =>
    buttons.map(({ ariaLabel }) => ariaLabel!).filter((name) => !/^(?:Undo|Redo|Link|Sketch)/.test(name)),
  )
  // Guards the loop: with an empty list of tools it would check nothing and pass.
  expect(tools).toContain('Divider')
  for (const tool of tools) {
    await begin('<p>I love you|</p>')
    // Three presses, one for each letter, select the last word.
    for (const _ of 'you') await press('Shift+ArrowLeft')
    await page.locator(`[aria-label="${tool}"]`).click()
    // The tool's name stands on both sides, so that a failure says which button it was. Tags are
    // removed because the format may change, while the words may not.
    expect([tool, (await written()).replace(/<[^>]+>/g, '')]).toEqual([tool, 'I love you'])
  }
})

test('a checklist line that is sent with a double press becomes one task', async () => {
  await begin(`${tick(false)}<p>buy<br>milk|</p></li></ul>`)
  // Two presses 60 ms apart must still send the line once; its two halves, parted by a line break,
  // become the title 'buy milk'.
  await app.page.locator('[aria-label="Send this checklist line to Tasks"]').click({ count: 2, delay: 60 })
  await app.page.waitForSelector('::-p-text(Sent to Tasks)')
  const query = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
  expect(await query("SELECT title FROM tasks WHERE title = 'buy milk'")).toHaveLength(1)
})

test('a line that another PC adds comes in above the caret, where the typing goes on', async () => {
  const query = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
  await begin('<p>tea|</p>')
  // The page's own text must be saved first, so that no write of its own is pending when the
  // change from outside comes.
  await expect.poll(() => query('SELECT content FROM notes')).toEqual([{ content: '<p>tea</p>' }])
  await app.page.waitForSelector('[data-status="saved"]')
  // Writing straight to the table plays the part of the other PC. The date far ahead makes this
  // version newer than the one the page has just saved.
  await query("UPDATE notes SET content = '<p>milk</p><p>tea</p>', updated_at = '2099-01-01T00:00:00.000Z'")
  await expect.poll(written).toBe('<p>milk</p><p>tea</p>')
  // A paragraph was put in above, so the caret must have moved along with 'tea' for the words to
  // end up behind it.
  await app.page.keyboard.type(' time')
  await expect.poll(written).toBe('<p>milk</p><p>tea time</p>')
  await expect
    .poll(() => query('SELECT content FROM notes'))
    .toEqual([{ content: '<p>milk</p><p>tea time</p>' }])
})

test('a picture that is pasted or dropped is refused in words; text beside it comes in', async () => {
  await begin('<p>here|</p>')
  // Sends a made-up paste or drop to the editor and returns whether it was taken over. `true`
  // means that the browser's own handling was prevented.
  const give = (kind: 'paste' | 'drop', text: string) =>
    app.page.evaluate(
      (name, words) => {
        const data = new DataTransfer()
        data.items.add(new File(['x'], 'tree.png', { type: 'image/png' }))
        if (words) data.setData('text/plain', words)
        // Without `cancelable`, `preventDefault` would have no effect and the answer would always
        // be false.
        const more = { bubbles: true, cancelable: true, clientX: 400, clientY: 300 }
        const event =
          name === 'paste'
            ? new ClipboardEvent(name, { ...more, clipboardData: data })
            : new DragEvent(name, { ...more, dataTransfer: data })
        document.querySelector('.ProseMirror')!.dispatchEvent(event)
        return event.defaultPrevented
      },
      kind,
      text,
    )
  expect([await give('paste', ''), await give('drop', '')]).toEqual([true, true])
  await app.page.waitForSelector("::-p-text(Pictures and files can't be kept in the text.)")
  // This time the picture comes with text, which has to go in at the caret while the picture stays
  // out.
  await give('paste', ' words')
  expect(await written()).toBe('<p>here words</p>')
})
