import type { Editor } from '@tiptap/core'
import { createContentComponent } from '@tiptap/react'
import { useLayoutEffect, useRef, useState, useSyncExternalStore, type ComponentProps } from 'react'

type DrawnBlocks = ReturnType<typeof createContentComponent>

/** What the toolkit's drawn blocks look for on their editor. */
type Drawing = { contentComponent: DrawnBlocks; isEditorContentInitialized: boolean }

function mountEditor(editor: Editor & Partial<Drawing>, place: HTMLElement, blocks: DrawnBlocks): () => void {
  editor.contentComponent = blocks
  // In the page already, the toolkit would look for the selection there and have it laid out once more.
  const outside = document.createElement('div')
  editor.mount(outside)
  place.append(...outside.children)
  editor.isEditorContentInitialized = true
  return () => {
    editor.isEditorContentInitialized = false
    editor.unmount()
  }
}

/**
 * The text itself. It is drawn once, in its place: the toolkit's own component draws it beside the page first and then
 * all of it again, which a long text shows.
 */
export function EditorText({ editor, ...box }: { readonly editor: Editor } & ComponentProps<'div'>) {
  const place = useRef<HTMLDivElement>(null)
  const [blocks] = useState(createContentComponent)
  useLayoutEffect(() => mountEditor(editor, place.current!, blocks), [editor, blocks])
  const drawn = useSyncExternalStore(blocks.subscribe, blocks.getSnapshot)
  return (
    <>
      <div ref={place} {...box} />
      {Object.values(drawn)}
    </>
  )
}
