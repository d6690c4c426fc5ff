// @vitest-environment happy-dom
import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { editorExtensions, htmlOf } from './editorSchema.ts'

type View = Editor['view']

const type = (view: View, line: string) => {
  for (const letter of line) {
    const { from, to } = view.state.selection
    const insert = () => view.state.tr.insertText(letter, from, to)
    if (!view.someProp('handleTextInput', (handle) => handle(view, from, to, letter, insert)))
      view.dispatch(insert())
  }
}
const paste = (view: View, line: string) =>
  view.pasteText(line, new ClipboardEvent('paste', { clipboardData: new DataTransfer() }))

const textAfter = (enter: (view: View, line: string) => unknown, line: string): string => {
  const editor = new Editor({ element: document.createElement('div'), extensions: editorExtensions })
  enter(editor.view, line)
  const html = htmlOf(editor.state.doc)
  editor.destroy()
  return html
}

test.each([
  ['3 * 4 * 5 = 60', '3 * 4 * 5 = 60'],
  ['a == b == c', 'a == b == c'],
  ['from _ to _ here', 'from _ to _ here'],
  ['1986. A good year', '1986. A good year'],
  ['C. Miller', 'C. Miller'],
  ['so *very* far', 'so <em>very</em> far'],
  ['so **very much** far', 'so <strong>very much</strong> far'],
  ['so ==very== far', 'so <mark>very</mark> far'],
  ['so ~~very~~ far', 'so <s>very</s> far'],
])('%s', (line, text) => {
  expect([textAfter(type, line), textAfter(paste, line)]).toEqual([`<p>${text}</p>`, `<p>${text}</p>`])
})
