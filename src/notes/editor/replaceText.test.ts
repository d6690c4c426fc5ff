// @vitest-environment happy-dom
import { Editor } from '@tiptap/core'
import { expect, test, vi } from 'vitest'
import { editorExtensions, htmlOf } from './editorSchema.ts'
import { replaceText } from './replaceText.ts'

const item = (text: string) => `<ul><li><p>${text}</p></li></ul>`

test('a text from elsewhere stands there as it is; caret and undo keep to what was typed', () => {
  const texts = [
    '<p>one two</p>',
    '<p>zero</p><p>one two</p>',
    '<p>one two two</p>',
    '<p>one</p>',
    `${item('one two')}<p>aaa</p>`,
    `<h1>one</h1>${item('one')}<p>aaaa</p>`,
    '<p></p>',
  ]
  for (const before of texts)
    for (const after of texts) {
      const onUpdate = vi.fn()
      const editor = new Editor({ extensions: editorExtensions, content: before, onUpdate })
      replaceText(editor, after)
      expect(htmlOf(editor.state.doc)).toBe(after)
      expect(onUpdate).not.toHaveBeenCalled()
    }

  const editor = new Editor({ extensions: editorExtensions, content: '<p>one</p>' })
  editor.commands.insertContentAt(4, ' two')
  replaceText(editor, '<p>zero</p><p>one two</p>')
  replaceText(editor, '<p>zero</p><p>one two</p><p>three</p>')
  const { $from } = editor.state.selection
  expect($from.parent.textBetween(0, $from.parentOffset)).toBe('one two')
  editor.commands.undo()
  expect(htmlOf(editor.state.doc)).toBe('<p>zero</p><p>one</p><p>three</p>')
})
