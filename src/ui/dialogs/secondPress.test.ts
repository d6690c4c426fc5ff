// @vitest-environment happy-dom
import { beforeAll, beforeEach, describe, expect, test } from 'vitest'
import { comesByItself, ignoreSecondPresses } from './secondPress.ts'

/** The names of the controls that were pressed. */
let pressed: string[] = []
let now = 10_000

beforeAll(() => ignoreSecondPresses(window))
beforeEach(() => {
  now += 10_000
  pressed = []
  document.body.innerHTML = `<button id="let-ada">Let them</button><button id="let-bo">Let them</button>
    <button id="buy" data-once>Buy</button><button id="session">End</button><input id="line">
    <button id="priority" data-every-press>High</button>
    <section role="dialog" data-once><input id="title"><button id="save">Save</button></section>`
  for (const control of document.querySelectorAll('button, input'))
    control.addEventListener('click', () => pressed.push(control.id))
})

const byId = (id: string) => document.getElementById(id)!

/** Answers whether the page may do what the browser does by itself. */
function send(id: string, event: Event, at: number): boolean {
  Object.defineProperty(event, 'timeStamp', { value: now + at })
  return byId(id).dispatchEvent(event)
}

function click(id: string, at: number, { x = 300, detail = 1 } = {}): void {
  const init = { bubbles: true, cancelable: true, clientX: x, clientY: 200 }
  send(id, new PointerEvent('pointerdown', init), at)
  for (const kind of ['mousedown', 'click']) send(id, new MouseEvent(kind, { ...init, detail }), at)
}

/** Enter presses a button by itself, as long as nobody keeps it from that. */
function key(id: string, at: number, { name = 'Enter', repeat = false } = {}): void {
  const event = new KeyboardEvent('keydown', { key: name, repeat, bubbles: true, cancelable: true })
  const isButton = byId(id).matches('button')
  if (send(id, event, at) && isButton && name !== 'Tab') byId(id).click()
}

describe('the second half of a double click', () => {
  test.each([
    ['does nothing to what has taken the first place', 'let-bo', 200, {}, ['let-ada']],
    ['is a new press after half a second', 'let-bo', 600, {}, ['let-ada', 'let-bo']],
    ['is a new press where the pointer was led elsewhere', 'let-bo', 200, { x: 330 }, ['let-ada', 'let-bo']],
    ['presses the same control again', 'let-ada', 200, {}, ['let-ada', 'let-ada']],
  ])('%s', (_name, second, at, where, expected) => {
    click('let-ada', 0)
    click(second, at, { detail: 2, ...where })
    expect(pressed).toEqual(expected)
  })

  test('counts once where it would do harm, or where the control says something else by now', () => {
    click('buy', 0)
    click('buy', 200, { detail: 2 })
    click('session', 5000)
    byId('session').textContent = 'Yes, finished'
    click('session', 5200, { detail: 2 })
    expect(pressed).toEqual(['buy', 'session'])
    // Of quick presses every other one counts.
    click('session', 5550, { detail: 3 })
    expect(pressed).toEqual(['buy', 'session', 'session'])
  })

  test('counts each time where the control is made to be clicked through, and chooses a word in a text', () => {
    for (const [index, says] of ['Medium', 'Low', 'High'].entries()) {
      click('priority', index * 150, { detail: index + 1 })
      byId('priority').textContent = says
    }
    click('title', 5000)
    click('title', 5200, { detail: 2 })
    expect(pressed).toEqual(['priority', 'priority', 'priority', 'title', 'title'])
  })
})

describe('a second Enter or space', () => {
  test.each([
    ['does nothing to another control', () => key('let-bo', 200), ['let-ada']],
    ['is a new press after half a second', () => key('let-bo', 600), ['let-ada', 'let-bo']],
    ['does nothing however long the key is held', () => key('let-bo', 900, { repeat: true }), ['let-ada']],
    [
      'is a new press where Tab has led on',
      () => (key('let-ada', 100, { name: 'Tab' }), key('let-bo', 200)),
      ['let-ada', 'let-bo'],
    ],
  ])('%s', (_name, second, expected) => {
    key('let-ada', 0)
    second()
    expect(pressed).toEqual(expected)
  })

  test('is typing in a field, and presses nothing once the field has gone with the first', () => {
    const heard: string[] = []
    byId('line').addEventListener('keydown', ({ key: name }) => heard.push(name))
    for (const at of [0, 100, 200]) key('line', at)
    for (const at of [250, 260]) key('line', at, { name: ' ' })
    key('line', 300)
    expect(heard).toEqual(['Enter', 'Enter', 'Enter', ' ', ' ', 'Enter'])
    key('let-ada', 400)
    expect(pressed).toEqual([])
  })

  test('leads on from line to line, but does not answer the form that the first has brought', () => {
    const heard: string[] = []
    for (const id of ['line', 'title']) byId(id).addEventListener('keydown', () => heard.push(id))
    key('line', 0)
    key('title', 100)
    key('title', 600)
    expect(heard).toEqual(['line', 'title'])
  })
})

describe('what comes by itself', () => {
  const answer = { press: (at: number) => click('save', at), Enter: (at: number) => key('save', at) }
  test.each(['press', 'Enter'] as const)('takes no %s before it can have been seen', (kind) => {
    comesByItself(byId('save').parentElement)
    // The clock of the presses is another one here.
    byId('save').parentElement!.dataset.came = String(now)
    for (const at of [10, 690]) answer[kind](at)
    expect(pressed).toEqual([])
    answer[kind](710)
    expect(pressed).toEqual(['save'])
  })
})
