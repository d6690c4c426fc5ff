import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState, type KeyboardEvent } from 'react'
import { notesService, splitCaptureText } from '@/notes/notesService.ts'
import { closeCapture, onCaptureOpen } from '@/platform'
import { useSpellcheckSetting } from '@/settings/useSpellcheckSetting.ts'
import { lineField } from '@/store/lineField.ts'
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

const useLine = lineField()

/** A thought typed here becomes a note in the Inbox. The window is hidden between uses, not closed. */
export function CaptureWindow() {
  const line = useLine((thought) => notesService.create({ ...splitCaptureText(thought), inbox: 1 }))
  const [isSaved, setSaved] = useState(false)
  const field = useRef<HTMLTextAreaElement>(null)
  /** Counts the showings: what an earlier one saved must not close this one. */
  const showing = useRef(0)
  const spellCheck = useSpellcheckSetting()

  const readKept = useEffectEvent(() => line.setText(unsaved.get() ?? ''))
  useLayoutEffect(() => {
    readKept()
    // It goes with the user's data.
    return unsaved.subscribe((fromElsewhere) => fromElsewhere && readKept())
  }, [])
  useEffect(() => void unsaved.set(line.unsaved || null), [line.unsaved])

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
        setSaved(false)
        setTimeout(() => field.current?.focus(), focusDelayMs)
      }),
    [],
  )

  const close = () => {
    setSaved(false)
    closeCapture()
  }

  /** Whoever types fast is at the next thought already, which keeps the box open. */
  const isDone = isSaved && !line.unsaved
  const closeSaved = useEffectEvent(close)
  useEffect(() => {
    if (!isDone) return
    const timer = setTimeout(closeSaved, savedMs)
    return () => clearTimeout(timer)
  }, [isDone])

  const save = async () => {
    const own = showing.current
    if ((await line.send()) && own === showing.current) setSaved(true)
  }

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Escape') {
      line.setText('')
      close()
    }
    if (event.key !== 'Enter' || event.shiftKey) return
    event.preventDefault()
    if (line.unsaved.trim()) void save()
    else close()
  }

  return (
    <main className="nt-capture" style={windowDragStyle} onPointerDown={dragWindow}>
      <header className="nt-capture-head">
        <Inbox size={18} />
        <h1>Capture to Inbox</h1>
        {line.isRefused ? (
          <span role="alert">Could not save that. Enter tries again.</span>
        ) : (
          <span>Enter save · Shift+Enter new line · Esc close</span>
        )}
      </header>
      {isDone && (
        <p className="nt-capture-saved" role="status">
          <Check size={20} /> Saved to Inbox
        </p>
      )}
      <textarea
        ref={field}
        rows={3}
        autoComplete="off"
        value={line.text}
        style={windowNoDragStyle}
        data-saved={isDone || undefined}
        aria-label="Quick capture"
        placeholder="What's on your mind? Get it out, sort it later."
        spellCheck={spellCheck}
        onChange={(event) => {
          setSaved(false)
          line.setText(event.target.value)
        }}
        onKeyDown={onKeyDown}
      />
    </main>
  )
}
