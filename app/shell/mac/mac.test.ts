/** No Mac runs these tests: they hold the texts that a Mac would be given. */
import { readFileSync } from 'node:fs'
import { runInNewContext, Script } from 'node:vm'
import { expect, test } from 'vitest'
import { agent } from './launchAgent.ts'
import { readMacHotkey } from './macKeys.ts'

test.each([
  ['Control+Shift+Space', { key: 49, modifiers: 0x1200 }],
  ['Command+Alt+K', { key: 40, modifiers: 0x900 }],
  ['Control+Shift+!', { key: 18, modifiers: 0x1200 }],
  ['Control+F12', { key: 111, modifiers: 0x1000 }],
  ['Control+ArrowUp', { key: 126, modifiers: 0x1000 }],
  ['Control+ß', null],
  ['Hyper+K', null],
])('the hotkey %j', (text, expected) => {
  expect(readMacHotkey(text)).toEqual(expected)
})

test('the launch agent keeps a path with signs of its own language', () => {
  expect(agent(['/Users/ann/R&D <new>/node', 'main.js'])).toContain(
    '<array><string>/Users/ann/R&amp;D &lt;new>/node</string><string>main.js</string></array>',
  )
})

const source = (name: string) => readFileSync(`app/assets/mac/${name}.js`, 'utf8')

test('the file dialog asks for the right kind and tells a cancelled one from a broken one', () => {
  expect(() => new Script(source('menuBar'))).not.toThrow()
  const asked: unknown[] = []
  const ask = (answer: () => string) => {
    const app = {
      activate: () => {},
      chooseFileName: (options: object) => (asked.push(options), answer()),
      chooseFile: (options: object) => (asked.push(options), answer()),
    }
    const world = { Application: { currentApplication: () => app }, Path: (path: string) => path }
    return runInNewContext(`${source('fileDialog')}; run`, world) as (request: readonly string[]) => string
  }
  expect(ask(() => '/a/Plan.md')(['save', '/a', 'Plan.md'])).toBe('/a/Plan.md')
  expect(ask(() => '/a/b.json')(['open', '/a', '', 'json'])).toBe('/a/b.json')
  expect(asked).toEqual([
    { withPrompt: 'Pellmora', defaultLocation: '/a', defaultName: 'Plan.md' },
    { withPrompt: 'Pellmora', defaultLocation: '/a', ofType: ['json'] },
  ])
  const failsWith = (errorNumber: number) => () => {
    throw Object.assign(new Error('failed'), { errorNumber })
  }
  expect(ask(failsWith(-128))(['open', '/a', ''])).toBe('')
  expect(() => ask(failsWith(-1))(['open', '/a', ''])).toThrow('failed')
})
