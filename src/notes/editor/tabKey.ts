import { Extension, findParentNode, type Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { createTextExit } from './textExit.ts'

const isListPoint = ({ type }: Node): boolean => type.name === 'listItem' || type.name === 'taskItem'

/** A caret writes its space where it stands, selected lines move in as they are, and a list nests. Never leaves the text. */
function pressTab({ state, view, commands }: Editor, isBack: boolean): true {
  const { tr, doc, selection } = state
  const { from, to, empty } = selection
  let hasLines = false
  doc.nodesBetween(from, to, (block, pos, parent) => {
    const isCode = block.type.spec.code === true
    if (!block.isTextblock || (parent && isListPoint(parent) && !isCode)) return
    hasLines = true
    const space = isCode ? '  ' : '\t'
    const lines = block.textBetween(0, block.content.size, null, '\n').matchAll(/^.*$/gm)
    for (const { 0: line, index } of lines) {
      const start = pos + 1 + index
      // Of a line at whose beginning the selection ends, nothing is selected.
      if (start + line.length < from || (start > from && start >= to)) continue
      const before = empty ? line.slice(0, from - start) : ''
      const place = tr.mapping.map(start)
      if (!isBack) tr.insertText(space, place + before.length)
      else {
        const end = before.endsWith(space) ? before.length : line.startsWith(space) ? space.length : 0
        if (end > 0) tr.delete(place + end - space.length, place + end)
      }
    }
  })
  const point = hasLines ? undefined : findParentNode(isListPoint)(selection)
  if (point) commands[isBack ? 'liftListItem' : 'sinkListItem'](point.node.type)
  else view.dispatch(tr.scrollIntoView())
  return true
}

/** Tab belongs to the text. */
export const TabKey = Extension.create({
  name: 'tabKey',
  // Before the blocks' own keys.
  priority: 1100,
  addKeyboardShortcuts: () => ({
    Tab: ({ editor }) => pressTab(editor, false),
    'Shift-Tab': ({ editor }) => pressTab(editor, true),
  }),
  addProseMirrorPlugins() {
    const leaves = createTextExit()
    const keydown = ({ dom, state }: EditorView, event: KeyboardEvent) => leaves(event, dom, state)
    return [new Plugin({ props: { handleDOMEvents: { keydown } } })]
  },
})
