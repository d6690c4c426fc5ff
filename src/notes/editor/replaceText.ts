import { createDocument, type Editor } from '@tiptap/core'

/**
 * Puts another text into an open editor. Only what differs is replaced, so that a caret elsewhere, the scroll position and
 * the undo history stay. It does not count as typing.
 */
export function replaceText({ state, schema, view, options }: Editor, html: string): void {
  const next = createDocument(html, schema, options.parseOptions)
  const from = state.doc.content.findDiffStart(next.content)
  const end = state.doc.content.findDiffEnd(next.content)
  if (from === null || end === null) return
  // Where both texts repeat themselves, the two searches overlap.
  const overlap = Math.max(0, from - Math.min(end.a, end.b))
  view.dispatch(
    state.tr
      .replace(from, end.a + overlap, next.slice(from, end.b + overlap))
      .setMeta('addToHistory', false)
      .setMeta('preventUpdate', true),
  )
}
