import { useId, useRef, type MouseEvent, type ReactNode, type RefObject, type SyntheticEvent } from 'react'
import { createPortal } from 'react-dom'
import { IconButton } from '../controls/Button.tsx'
import { classes } from '../page/classes.ts'
import { focusableIn, tryFocus } from './focusable.ts'
import { X } from '../icons/icons.tsx'
import styles from './Modal.module.css'
import { resolveModalSize, type ModalSize } from './modalSize.ts'
import { comesByItself } from './secondPress.ts'
import { useOverlay } from './useOverlay.ts'

export { modalSizes, resolveModalSize, type ModalSize } from './modalSize.ts'
export { focusableIn } from './focusable.ts'

export type ModalProps = {
  readonly isOpen: boolean
  /** Escape, a click on the backdrop, the close button. */
  readonly onClose: () => void
  readonly title?: ReactNode
  readonly children?: ReactNode
  /** Buttons under the body, at the right; they stay in view while the body scrolls. */
  readonly footer?: ReactNode
  readonly size?: ModalSize | undefined
  /** Counts only without `size`. */
  readonly maxWidth?: number | string | undefined
  readonly hideHeader?: boolean
  /** The name of the X. */
  readonly closeLabel?: string
  readonly labelledBy?: string | undefined
  readonly ariaLabel?: string | undefined
  readonly initialFocus?: HTMLElement | null | RefObject<HTMLElement | null> | undefined
  readonly className?: string
  /** Nobody has opened it: what is pressed as it comes was meant for something else. */
  readonly comesByItself?: boolean | undefined
  /** Hears the keys pressed in the dialog while it is on top, before anything inside it does. */
  readonly onKeyFirst?: ((event: KeyboardEvent) => void) | undefined
}

export function Modal({ isOpen, ...props }: ModalProps) {
  return isOpen ? createPortal(<OpenModal {...props} />, document.body) : null
}

export const elementOf = (target: ModalProps['initialFocus']): HTMLElement | null =>
  target && 'current' in target ? target.current : (target ?? null)

/** React hands events of a dialog on to the card or row that opened it, which must not take them for its own. */
const keepInside = (event: SyntheticEvent) => event.stopPropagation()

function OpenModal({
  onClose,
  title,
  children,
  footer,
  size,
  maxWidth,
  hideHeader = false,
  closeLabel = 'Close',
  labelledBy,
  ariaLabel,
  initialFocus,
  className = '',
  comesByItself: isUnasked,
  onKeyFirst,
}: Omit<ModalProps, 'isOpen'>) {
  const titleId = useId()
  const box = useRef<HTMLDivElement>(null)
  const body = useRef<HTMLDivElement>(null)
  const pressedBackdrop = useRef(false)
  /** A press beside the box takes the focus from everything. */
  const focusedBefore = useRef<HTMLElement | null>(null)
  useOverlay(box, {
    onKeyFirst: (event) => void onKeyFirst?.(event),
    onEscape: onClose,
    takeFocus(dialog) {
      if (tryFocus(elementOf(initialFocus)) || dialog.contains(document.activeElement)) return
      const first = (body.current && focusableIn(body.current)[0]) ?? focusableIn(dialog)[0] ?? dialog
      tryFocus(first)
    },
  })

  const width = resolveModalSize(size, maxWidth)
  const hasTitle = !hideHeader && Boolean(title)
  const nameId = labelledBy ?? (hasTitle ? titleId : undefined)

  return (
    <div
      ref={isUnasked ? comesByItself : undefined}
      className={styles.backdrop}
      data-dialog
      onMouseDown={(event: MouseEvent) => {
        event.stopPropagation()
        pressedBackdrop.current = event.target === event.currentTarget
        focusedBefore.current = document.activeElement as HTMLElement | null
      }}
      onClick={(event) => {
        event.stopPropagation()
        if (pressedBackdrop.current && event.target === event.currentTarget) {
          // A form may stay open, and be typed on in.
          tryFocus(focusedBefore.current)
          onClose()
        }
        pressedBackdrop.current = false
      }}
      onPointerDown={keepInside}
      onDoubleClick={keepInside}
      onContextMenu={keepInside}
    >
      <div
        ref={box}
        role="dialog"
        aria-modal="true"
        aria-labelledby={nameId}
        aria-label={nameId ? undefined : ariaLabel}
        tabIndex={-1}
        className={classes(styles.box, styles[width.size], className)}
        style={width.style}
      >
        {!hideHeader && (
          <div className={styles.header}>
            {title && <h3 id={titleId}>{title}</h3>}
            <IconButton
              label={closeLabel}
              icon={X}
              size="sm"
              iconSize={18}
              tooltip={false}
              onClick={onClose}
            />
          </div>
        )}
        <div ref={body} className={classes(styles.body, hideHeader && styles.bare)}>
          {children}
        </div>
        {footer && <div className={styles.footer}>{footer}</div>}
      </div>
    </div>
  )
}
