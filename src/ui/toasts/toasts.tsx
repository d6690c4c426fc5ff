import {
  createContext,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
  type ReactNode,
} from 'react'
import { createPortal } from 'react-dom'
import { newId } from '@/platform/ids.ts'
import { playCue } from '@/sound/cues.ts'
import { dialogLayers, isCovered, type LayerToken } from '../dialogs/dialogLayers.ts'
import { X } from '../icons/icons.tsx'
import { onPaint } from '../page/onPaint.ts'
import { isTextField } from '../page/typingTarget.ts'
import styles from './toasts.module.css'
import {
  countError,
  defaultToastDuration,
  setToastSink,
  undoLabel,
  undoToastDuration,
  type ShowToast,
  type ToastAction,
  type ToastType,
} from './toastSink.ts'
import { useClearPlace } from './useClearPlace.ts'
import { usePointerOver } from './usePointerOver.ts'

export { defaultToastDuration, setToastSink, undoToastDuration } from './toastSink.ts'
export type { ShowToast, ToastAction, ToastOptions, ToastType } from './toastSink.ts'

export type ToastEntry = {
  readonly id: string
  readonly message: ReactNode
  readonly type: ToastType
  readonly action: ToastAction | null
  readonly duration: number
  readonly isOneOfMany: boolean
  /** What was open when it came. */
  readonly layers: readonly LayerToken[]
}

const mostToasts = 4
const isUndoable = ({ action }: ToastEntry) => action?.label === undoLabel

const ToastContext = createContext<{ readonly showToast: ShowToast } | null>(null)

/** Nothing outside the main window. */
export const useToast = () => useContext(ToastContext)

export function Toast({
  toast,
  isMain,
  onDone,
}: {
  readonly toast: ToastEntry
  /** The one that stays where a dialog leaves room for one. */
  readonly isMain: boolean
  readonly onDone: (id: string) => void
}) {
  const { id, message, type, action, duration } = toast
  const [paused, setPaused] = useState(false)
  const remaining = useRef(duration)
  const box = useRef<HTMLDivElement>(null)
  usePointerOver(box, setPaused)

  useEffect(() => {
    if (paused) return
    const since = Date.now()
    const timer = window.setTimeout(() => onDone(id), remaining.current)
    return () => {
      window.clearTimeout(timer)
      remaining.current = Math.max(0, remaining.current - (Date.now() - since))
    }
  }, [paused, id, onDone])

  return (
    <div
      ref={box}
      role={type === 'error' ? 'alert' : 'status'}
      className={`row name ${styles.toast}`}
      data-type={type}
      data-main={isMain || undefined}
      data-in-dialog={toast.layers.length > 0 || undefined}
      data-attended={paused || undefined}
      onFocus={() => setPaused(true)}
      onBlur={() => setPaused(false)}
    >
      <div
        dir="ltr"
        className={`grow ${styles.message}`}
        // A press that it takes leaves the caret where it is.
        onMouseDown={(event) => event.preventDefault()}
      >
        {message}
      </div>
      {action && (
        <button
          type="button"
          data-essential-motion=""
          className={styles.action}
          onClick={() => {
            action.onClick()
            onDone(id)
          }}
        >
          {action.label}
        </button>
      )}
      <button
        type="button"
        data-essential-motion=""
        className={`centred ${styles.dismiss}`}
        aria-label="Dismiss"
        onClick={() => onDone(id)}
      >
        <X size={16} />
      </button>
      {action && (
        <span
          className={styles.time}
          data-essential-motion=""
          style={{ animationDuration: `${duration}ms`, animationPlayState: paused ? 'paused' : 'running' }}
        />
      )}
    </div>
  )
}

export function ToastProvider({ children }: { readonly children?: ReactNode }) {
  const [toasts, setToasts] = useState<readonly ToastEntry[]>([])

  const remove = useCallback((id: string) => {
    setToasts((list) => list.filter((toast) => toast.id !== id))
  }, [])

  const showToast = useCallback<ShowToast>(
    (message, type = 'info', options = {}) => {
      const id = newId()
      if (type === 'error') {
        countError()
        playCue('error')
      }
      const action = options.action ?? null
      const duration = options.duration || (action ? undoToastDuration : defaultToastDuration)
      const isOneOfMany = options.isOneOfMany === true
      const toast = { id, message, type, action, duration, isOneOfMany, layers: [...dialogLayers] }
      const stays = (other: ToastEntry) => !(isOneOfMany && other.isOneOfMany)
      // It comes with a frame of its own: what it tells of is shown first.
      const callOff = onPaint(() => setToasts((list) => [...list.filter(stays).slice(1 - mostToasts), toast]))
      const takeBack = () => {
        callOff()
        remove(id)
      }
      options.until?.addEventListener('abort', takeBack, { once: true })
      return id
    },
    [remove],
  )

  useEffect(() => {
    setToastSink(showToast)
    return () => setToastSink(null)
  }, [showToast])

  const main = toasts.findLast(({ type }) => type === 'error') ?? toasts.at(-1)
  const undoable = toasts.findLast(isUndoable)
  // What comes by itself pushes no "Undo" away from the hand that reaches for it.
  const stack = useMemo(
    () => [...toasts.filter((toast) => !isUndoable(toast)), ...toasts.filter(isUndoable)],
    [toasts],
  )
  // It comes with its toast, so the open page has heard the key first.
  useEffect(() => {
    if (!undoable) return
    const undo = (event: KeyboardEvent) => {
      const isUndo = (event.ctrlKey || event.metaKey) && !event.shiftKey && event.key.toLowerCase() === 'z'
      if (!isUndo || event.defaultPrevented || isTextField(event.target) || isCovered(undoable.layers)) return
      event.preventDefault()
      if (event.repeat) return
      undoable.action?.onClick()
      remove(undoable.id)
    }
    window.addEventListener('keydown', undo)
    return () => window.removeEventListener('keydown', undo)
  }, [undoable, remove])

  const container = useRef<HTMLDivElement>(null)
  useClearPlace(
    container,
    useMemo(() => stack.map(({ id }) => id), [stack]),
  )

  const value = useMemo(() => ({ showToast }), [showToast])
  return (
    <ToastContext value={value}>
      {children}
      {createPortal(
        <div ref={container} className={`column ${styles.container}`} data-toasts aria-live="polite">
          {stack.map((toast) => (
            <Toast key={toast.id} toast={toast} isMain={toast === main} onDone={remove} />
          ))}
        </div>,
        document.body,
      )}
    </ToastContext>
  )
}
