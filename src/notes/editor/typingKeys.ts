import { Extension, InputRule } from '@tiptap/core'
import { wholeAddress } from './addresses.ts'

/**
 * An address that was just left with a space, without the signs of the sentence around it. The toolkit finds only those
 * with a scheme that stand alone.
 */
const typedAddress =
  /(?:^|[\s([])((?:https?:\/\/|www\.)\S*[\w/=&#%~+-]|[\w.+-]+@[\w-]+(?:\.[\w-]+)+|[\w.-]+\.(?:com|org|net|edu|gov)(?:\/\S*[\w/=&#%~+-])?)[.,;:!?)\]'"]*[ \u00a0]$/i

const addressOf = (typed: string): string =>
  typed.includes('@') && !/[:/]/.test(typed) ? `mailto:${typed}` : wholeAddress(typed)

/** What hands expect of the keys beyond what the toolkit knows. */
export const TypingKeys = Extension.create({
  name: 'typingKeys',
  // Before the blocks' own keys.
  priority: 1100,
  addKeyboardShortcuts: () => ({
    /** The browser finds no way there past the box of a task. */
    'Ctrl-Home': ({ editor }) => editor.commands.focus('start'),
    /** A heading becomes text before it joins the line above. */
    Backspace({ editor }) {
      const { empty, $from } = editor.state.selection
      const isAtStart = empty && $from.parentOffset === 0 && $from.parent.type.name === 'heading'
      return isAtStart && editor.commands.setParagraph()
    },
    'Mod-Enter'({ editor }) {
      if (!editor.isActive('taskItem')) return false
      return editor.commands.updateAttributes('taskItem', {
        checked: !editor.getAttributes('taskItem').checked,
      })
    },
  }),
  addInputRules: () => [
    new InputRule({
      find: typedAddress,
      handler({ state, range, match }) {
        const address = match[1]!
        const from = range.from + match[0].indexOf(address)
        const link = state.schema.marks.link!
        if (state.doc.rangeHasMark(from, range.to, link)) return null
        state.tr.addMark(from, from + address.length, link.create({ href: addressOf(address) }))
        return undefined
      },
    }),
    /** "- [ ] " is how a checklist is written elsewhere. */
    new InputRule({
      find: /^\[([ x]?)\][ \u00a0]$/i,
      handler({ state, range, match, chain }) {
        const { $from } = state.selection
        const list = $from.depth > 2 ? $from.node(-2) : null
        if (list?.type.name !== 'bulletList' || list.childCount > 1) return null
        chain()
          .deleteRange(range)
          .toggleTaskList()
          .updateAttributes('taskItem', { checked: match[1]!.toLowerCase() === 'x' })
          .run()
        return undefined
      },
    }),
  ],
})
