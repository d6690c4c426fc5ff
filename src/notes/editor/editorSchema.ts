import { wrappingInputRule } from '@tiptap/core'
import { DOMSerializer, type Node } from '@tiptap/pm/model'
import Highlight from '@tiptap/extension-highlight'
import { Link } from '@tiptap/extension-link'
import { OrderedList, TaskItem, TaskList } from '@tiptap/extension-list'
import StarterKit from '@tiptap/starter-kit'
import { onceForEach } from '@/store/onceForEach.ts'
import { htmlOfBlocks, textBlock, type TextBlock } from '../textBlocks.ts'
import { SketchExtension } from '../sketch/SketchExtension.tsx'
import { isSafeAddress } from './addresses.ts'
import { touchingSigns } from './markSigns.ts'
import { TabKey } from './tabKey.ts'
import { TypingKeys } from './typingKeys.ts'

const markedBySigns = ['bold', 'italic', 'strike']

export const editorExtensions = [
  StarterKit.extend({
    addExtensions() {
      const all = this.parent?.() ?? []
      return all.map((one) => (markedBySigns.includes(one.name) ? touchingSigns(one) : one))
    },
  }).configure({
    heading: { levels: [1, 2, 3] },
    // Lists and headings are left with Enter; behind anything else the text needs a line to go on.
    trailingNode: { notAfter: ['paragraph', 'heading', 'bulletList', 'orderedList', 'taskList'] },
    undoRedo: { depth: Infinity },
    link: false,
    orderedList: false,
  }),
  // What is typed behind a link does not belong to it.
  Link.extend({ inclusive: false }).configure({
    openOnClick: false,
    autolink: true,
    defaultProtocol: 'https',
    HTMLAttributes: { rel: 'noopener noreferrer', target: null },
    isAllowedUri: isSafeAddress,
  }),
  touchingSigns(Highlight),
  // "1986. A good year" and "C. Miller" are no lists, typed or pasted.
  OrderedList.extend({
    addInputRules() {
      return [wrappingInputRule({ find: /^1\.\s$/, type: this.type, joinPredicate: () => false })]
    },
    addProseMirrorPlugins: () => [],
  }),
  TaskList,
  TaskItem.configure({ nested: true }),
  SketchExtension,
  TabKey,
  TypingKeys,
]

/** Outside the page, where pictures would be loaded once more. */
const workshop = document.implementation.createHTMLDocument()

/** A change makes a new block and leaves the others as they are: of a long text only what was typed is written out. */
const storedBlock = onceForEach((block: Node): TextBlock => {
  const holder = workshop.createElement('div')
  const serializer = DOMSerializer.fromSchema(block.type.schema)
  holder.append(serializer.serializeNode(block, { document: workshop }))
  return textBlock(holder.innerHTML)
})

const wordsOfBlock = onceForEach(
  (block: Node): number => block.textBetween(0, block.content.size, ' ', ' ').match(/\S+/g)?.length ?? 0,
)

/** The text as it is stored. */
export const blocksOf = (text: Node): readonly TextBlock[] => text.children.map(storedBlock)
export const htmlOf = (text: Node): string => htmlOfBlocks(blocksOf(text))

export const countWords = (text: Node): number =>
  text.children.reduce((sum, block) => sum + wordsOfBlock(block), 0)
