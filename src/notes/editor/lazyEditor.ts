import { useEffect } from 'react'
import { lazyPart } from '@/ui/page/lazyPart.tsx'

/** The editor's toolkit is large, and a first look at a list needs none of it. */
const editor = lazyPart(() => import('./NoteEditor.tsx').then((m) => m.NoteEditor))

export const LazyEditor = editor.Part

/** For a page on which a text may be opened: the first one takes keys as soon as any other. */
export function useEditorAhead(): void {
  useEffect(() => {
    const request = requestIdleCallback(() => void editor.fetch().catch(() => undefined))
    return () => cancelIdleCallback(request)
  }, [])
}
