import type { Editor } from '@tiptap/core'
import { createContentComponent } from '@tiptap/react'
import { useLayoutEffect, useRef, useState, useSyncExternalStore, type ComponentProps } from 'react'

/** What the toolkit's drawn blocks look for on their editor. */
type Drawing = {
  contentComponent: ReturnType<typeof createContentComponent>
  isEditorContentInitialized: boolean
}

/**
 * The text itself. It is drawn once, in its place: the toolkit's own component draws it beside the page first and then
 * all of it again, which a long text shows.
 */
export function EditorText({ editor, ...box }: { readonly editor: Editor } & ComponentProps<'div'>) {
  const place = useRef<HTMLDivElement>(null)
  const [blocks] = useState(createContentComponent)
  useLayoutEffect(() => {
    const drawing = editor as Editor & Drawing
    drawing.contentComponent = blocks
    editor.mount(place.current!)
    drawing.isEditorContentInitialized = true
    return () => {
      drawing.isEditorContentInitialized = false
      editor.unmount()
    }
  }, [editor, blocks])
  const drawn = useSyncExternalStore(blocks.subscribe, blocks.getSnapshot)
  return (
    <>
      <div ref={place} {...box} />
      {Object.values(drawn)}
    </>
  )
}
