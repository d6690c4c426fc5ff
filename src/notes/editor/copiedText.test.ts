// @vitest-environment happy-dom
import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { copiedText } from './copiedText.ts'
import { editorExtensions } from './editorSchema.ts'

const task = (isDone: boolean, text: string) =>
  `<li data-type="taskItem" data-checked="${isDone}"><div><p>${text}</p></div></li>`
const plan = `<p>Trip</p><ol start="3"><li><p>pack</p><ul><li><p>socks</p></li><li><p>tea<br>cup</p></li></ul></li><li><p>go</p></li></ol>`

test.each([
  ['a whole text', plan, 'Trip', 'go', 'Trip\n3. pack\n   - socks\n   - tea\n     cup\n4. go'],
  ['one point with those below it', plan, 'pack', 'socks', '3. pack\n   - socks'],
  ['points below another', plan, 'socks', 'tea', '- socks\n- tea'],
  ['from below one point to the next', plan, 'socks', 'go', '- socks\n- tea\n  cup\n4. go'],
  [
    'a poem, with its stanzas',
    '<p>O rose</p><p>thou art sick</p><p></p><p>The worm</p>',
    'O rose',
    'The worm',
    'O rose\nthou art sick\n\nThe worm',
  ],
  ['a word of a point', plan, 'sock', 'sock', 'sock'],
  [
    'tasks',
    `<ul data-type="taskList">${task(true, 'milk')}${task(false, 'eggs')}</ul>`,
    'milk',
    'eggs',
    '- [x] milk\n- [ ] eggs',
  ],
])('copied as plain text: %s', (_, content, first, last, copied) => {
  const editor = new Editor({ extensions: editorExtensions, content })
  const at = (word: string) => {
    let found = 0
    editor.state.doc.descendants((node, position) => {
      if (node.text?.includes(word)) found = position + node.text.indexOf(word)
    })
    return found
  }
  editor.commands.setTextSelection({ from: at(first), to: at(last) + last.length })
  expect(copiedText(editor.state)).toBe(copied)
})
