// @vitest-environment happy-dom
import { beforeAll, beforeEach, describe, expect, test } from 'vitest'
import { ignoreSecondPresses } from './secondPress.ts'

/** The names of the controls that were pressed. */
let pressed: string[] = []
let now = 10_000

beforeAll(() => ignoreSecondPresses(window))
beforeEach(() => {
  now += 10_000
  pressed = []
  document.body.innerHTML = `<button id="let-ada">Let them</button><button id="let-bo">Let them</button>
    <button id="buy" data-once>Buy</button><button id="session">End</button><input id="line">`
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
})
