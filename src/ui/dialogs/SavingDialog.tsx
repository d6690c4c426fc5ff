import type { ReactNode, Ref } from 'react'
import { Button } from '../controls/Button.tsx'
import type { IconSlot } from '../icons/iconSlot.tsx'
import { elementOf, Modal, type ModalProps } from './Modal.tsx'
import { useCloseWithCare } from './useCloseWithCare.ts'
import { SavingContext, useSaving, type Save } from './useSaving.ts'

export type SavingDialogProps = Omit<ModalProps, 'footer' | 'onKeyFirst'> & {
  /**
   * Everything that the user has entered, as plain data: a dialog that holds something new asks before it closes. Null
   * when there is nothing to lose.
   */
  readonly holds: unknown
  /** It comes up with words that were typed elsewhere and are saved nowhere yet. */
  readonly unsavedAtFirst?: boolean
  /**
   * Called once, however often the user presses. The dialog closes when it is done; when it rejects or answers exactly
   * false the dialog stays open with everything typed. False also means that the user has been told why.
   */
  readonly onSave: Save
  /** Null while there is only something to choose in the dialog, and no button under it. */
  readonly saveLabel: string | null
  readonly saveIcon?: IconSlot
  /** Takes the place of the spinner. */
  readonly savingLabel?: string
  readonly canSave?: boolean
  /** The save keys were pressed while there is nothing to save yet. */
  readonly onIncomplete?: () => void
  /** Plain Enter in the field of `initialFocus` saves too. */
  readonly enterSaves?: boolean
  /** Before the last step of a wizard the main button leads on. Ctrl+Enter still saves. */
  readonly next?:
    | {
        readonly label: string
        readonly onNext: () => void
        readonly disabled?: boolean
        /** Passes by a question that has no answer yet. */
        readonly isSkip?: boolean
      }
    | undefined
  /** Left of the buttons: a hint, "Back", "Delete". What may close the dialog is given the way that asks first. */
  readonly aside?: ReactNode | ((close: () => void) => ReactNode)
  /** Null for a dialog without the button. */
  readonly cancelLabel?: string | null
  /** The main button, to give it the first focus. */
  readonly buttonRef?: Ref<HTMLButtonElement>
}

/** A form in a dialog. Ctrl+Enter saves from wherever the focus is. */
export function SavingDialog({ isOpen, ...props }: SavingDialogProps) {
  return isOpen ? <OpenSavingDialog {...props} /> : null
}

function OpenSavingDialog({
  onClose,
  holds,
  unsavedAtFirst,
  onSave,
  saveLabel,
  saveIcon,
  savingLabel,
  canSave = true,
  onIncomplete,
  enterSaves = false,
  next,
  aside,
  cancelLabel = 'Cancel',
  buttonRef,
  children,
  ...modal
}: Omit<SavingDialogProps, 'isOpen'>) {
  const saving = useSaving(onClose)
  const { isSaving } = saving
  const close = useCloseWithCare(onClose, holds, unsavedAtFirst, isSaving)
  const save = () => (canSave ? saving.save(onSave) : onIncomplete?.())

  const onKeyFirst = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.isComposing || event.altKey) return
    const isSaveKey = event.ctrlKey || event.metaKey
    if (!isSaveKey && (!enterSaves || event.shiftKey || event.target !== elementOf(modal.initialFocus)))
      return
    // Also keeps the key from pressing the chip or button that has the focus.
    event.preventDefault()
    if (!event.repeat) save()
  }

  return (
    <Modal
      {...modal}
      isOpen
      onClose={close}
      onKeyFirst={onKeyFirst}
      footer={
        saveLabel !== null && (
          <SavingContext value={saving}>
            {aside && (
              <div className="row caption grow">{typeof aside === 'function' ? aside(close) : aside}</div>
            )}
            {cancelLabel !== null && <Button onClick={close}>{cancelLabel}</Button>}
            <Button
              ref={buttonRef}
              variant={next?.isSkip ? 'secondary' : 'primary'}
              icon={next ? undefined : saveIcon}
              disabled={next ? next.disabled : !canSave}
              busy={isSaving && !savingLabel}
              aria-disabled={isSaving || undefined}
              // It may lead on to the next step, which nobody has read.
              data-once
              onClick={() => {
                if (isSaving) return
                if (next) next.onNext()
                else save()
              }}
            >
              {isSaving && savingLabel ? savingLabel : (next?.label ?? saveLabel)}
            </Button>
          </SavingContext>
        )
      }
    >
      <SavingContext value={saving}>{children}</SavingContext>
    </Modal>
  )
}
