import { useEffect, useLayoutEffect, useRef, useState, type KeyboardEvent } from 'react'
import { notesService, splitCaptureText } from '@/notes/notesService.ts'
import { closeCapture, onCaptureOpen } from '@/platform'
import { useSpellcheckSetting } from '@/settings/useSpellcheckSetting.ts'
import { storedValue } from '@/store/storedValue.ts'
import { Check, Inbox } from '@/ui/icons/icons.tsx'
import './CaptureWindow.css'
import { dragWindow, windowDragStyle, windowNoDragStyle } from './framelessWindow.ts'

const savedMs = 450
/** The shell shows the window first; a focus set before that is lost. */
const focusDelayMs = 20

/** On disk, because the box goes unseen with the main window. */
const unsaved = storedValue<string | null>({
  key: 'capture_unsaved',
  personal: true,
  fallback: null,
  parse: String,
  plainText: true,
})

/** What is neither saved nor given up. It is held here too, so that a full storage takes no letter. */
function useThought(): readonly [string, (text: string) => void] {
  const [text, setText] = useState(() => unsaved.get() ?? '')
  // It goes with the user's data.
  useEffect(() => unsaved.subscribe((fromElsewhere) => fromElsewhere && setText(unsaved.get() ?? '')), [])
  const write = (next: string) => {
    setText(next)
    unsaved.set(next || null)
  }
  return [text, write]
}

/** A thought typed here becomes a note in the Inbox. The window is hidden between uses, not closed. */
export function CaptureWindow() {
  const [text, write] = useThought()
  const [isSaved, setSaved] = useState(false)
  const field = useRef<HTMLTextAreaElement>(null)
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isSaving = useRef(false)
  /** Counts the showings: what an earlier one started must not close this one. */
  const showing = useRef(0)
  const spellCheck = useSpellcheckSetting()

  useLayoutEffect(() => {
    document.body.classList.add('nt-capture-body')
    const { current } = field
    current?.focus()
    current?.setSelectionRange(current.value.length, current.value.length)
    return () => document.body.classList.remove('nt-capture-body')
  }, [])

  useEffect(
    () =>
      onCaptureOpen(() => {
        showing.current += 1
        clearTimeout(closing.current)
        setSaved(false)
        setTimeout(() => field.current?.focus(), focusDelayMs)
      }),
    [],
  )

  const close = () => {
    setSaved(false)
    closeCapture()
  }

  async function save(): Promise<void> {
    if (isSaving.current) return
    const thought = text.trim()
    if (!thought) return closeCapture()
    const own = showing.current
    isSaving.current = true
    try {
      await notesService.create({ ...splitCaptureText(thought), inbox: 1 })
    } catch {
      // The text stays where it is, and Enter tries again.
      return
    } finally {
      isSaving.current = false
    }
    // Whoever types fast is at the next thought already.
    const typed = field.current?.value ?? ''
    const next = typed.startsWith(text) ? typed.slice(text.length) : typed
    write(next)
    if (next || own !== showing.current) return
    setSaved(true)
    closing.current = setTimeout(close, savedMs)
  }

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Escape') {
      write('')
      close()
    }
    if (event.key !== 'Enter' || event.shiftKey) return
    event.preventDefault()
    void save()
  }

  return (
    <main className="nt-capture" style={windowDragStyle} onPointerDown={dragWindow}>
      <header className="nt-capture-head">
        <Inbox size={18} />
        <h1>Capture to Inbox</h1>
        <span>Enter save · Shift+Enter new line · Esc close</span>
      </header>
      {isSaved ? (
        <p className="nt-capture-saved" role="status">
          <Check size={20} /> Saved to Inbox
        </p>
      ) : (
        <textarea
          ref={field}
          rows={3}
          autoComplete="off"
          value={text}
          style={windowNoDragStyle}
          aria-label="Quick capture"
          placeholder="What's on your mind? Get it out, sort it later."
          spellCheck={spellCheck}
          onChange={(event) => write(event.target.value)}
          onKeyDown={onKeyDown}
        />
      )}
    </main>
  )
}
