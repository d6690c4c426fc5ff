import { DOMSerializer, type Node } from '@tiptap/pm/model'
import Highlight from '@tiptap/extension-highlight'
import { TaskItem, TaskList } from '@tiptap/extension-list'
import StarterKit from '@tiptap/starter-kit'
import { SketchExtension } from '../sketch/SketchExtension.tsx'

/** What a text may link to; everything else that is pasted, synced or typed stays plain words. */
export const isSafeAddress = (address: string): boolean => /^(https?:\/\/|mailto:|note:\/\/)/i.test(address)

export const editorExtensions = [
  StarterKit.configure({
    heading: { levels: [1, 2, 3] },
    // Lists and headings are left with Enter; behind anything else the text needs a line to go on.
    trailingNode: { notAfter: ['paragraph', 'heading', 'bulletList', 'orderedList', 'taskList'] },
    link: {
      openOnClick: false,
      autolink: true,
      defaultProtocol: 'https',
      protocols: [{ scheme: 'note', optionalSlashes: false }],
      HTMLAttributes: { rel: 'noopener noreferrer', target: null },
      isAllowedUri: isSafeAddress,
    },
  }),
  Highlight,
  TaskList,
  TaskItem.configure({ nested: true }),
  SketchExtension,
]

/** The text as it is stored. Built outside the page, where its pictures would be loaded once more. */
export function htmlOf(text: Node): string {
  const page = document.implementation.createHTMLDocument()
  DOMSerializer.fromSchema(text.type.schema).serializeFragment(text.content, { document: page }, page.body)
  return page.body.innerHTML
}

export const countWords = (text: Node): number =>
  text.textBetween(0, text.content.size, ' ', ' ').match(/\S+/g)?.length ?? 0
