/*
 * Puts a question in a small modal and reports the answer through `onResult`: true from the
 * confirm button, false from cancelling, closing or choosing an alternative. The alternatives are
 * sorted into one with choices, which gets a select, plain ones, and those that lose something,
 * and this sorting decides their place. An alternative first runs its own `onSelect` and then
 * answers false. The typed word and the chosen value are kept as state here and emptied when
 * another options object comes in.
 */
import { useId, useRef, useState, type ReactNode } from 'react'
import { Button } from '../controls/Button.tsx'
import styles from './ConfirmDialog.module.css'
import { Select } from '../controls/Select.tsx'
import { TextInput } from '../controls/TextInput.tsx'
import { HelpCircle, Trash2 } from '../icons/icons.tsx'
import { Modal } from './Modal.tsx'

type Choice = { readonly value: string; readonly label: string }

export type ConfirmAlternative = {
  readonly label: string
  /** Gets the chosen value when there are choices. */
  readonly onSelect: (value?: string) => unknown
  /** This answer loses something and the confirmation does not: it is written in red, under the others. */
  readonly loses?: boolean | undefined
  readonly choices?: readonly Choice[] | undefined
  readonly choiceLabel?: string | undefined
  readonly choicePlaceholder?: string | undefined
}

export type ConfirmOptions = {
  readonly title: string
  readonly body?: ReactNode
  readonly tone?: 'neutral' | 'danger' | undefined
  readonly confirmLabel?: string | undefined
  readonly cancelLabel?: string | undefined
  readonly alternative?: ConfirmAlternative | null | undefined
  /** Takes the place of `alternative`. */
  readonly alternatives?: readonly (ConfirmAlternative | null | undefined | false)[] | null | undefined
  /** The alternatives and the confirmation are answers of one rank, the alternatives first. */
  readonly equalAnswers?: boolean | undefined
  /** Nobody has asked for the question. */
  readonly comesByItself?: boolean | undefined
  /** A word to type before the confirm button answers. */
  readonly typeToConfirm?: string | null | undefined
}

export function ConfirmDialog({
  options,
  onResult,
}: {
  readonly options: ConfirmOptions
  readonly onResult: (answer: boolean) => void
}) {
  const id = useId()
  const cancel = useRef<HTMLButtonElement>(null)
  const input = useRef<HTMLInputElement>(null)
  const [typed, setTyped] = useState('')
  const [chosen, setChosen] = useState('')
  const [asked, setAsked] = useState(options)
  // Emptied while rendering, so a new question does not show the word or choice of the last one.
  // The comparison is by identity: whoever renders this must pass the same object for as long as
  // the question lasts, as a fresh copy clears what has been typed.
  if (asked !== options) {
    setAsked(options)
    setTyped('')
    setChosen('')
  }

  const {
    title,
    body,
    tone,
    confirmLabel = 'Confirm',
    cancelLabel = 'Cancel',
    typeToConfirm,
    equalAnswers,
  } = options
  // An `alternatives` list counts even when it is empty; only null or undefined falls back to the
  // single `alternative`. Falsy entries drop out, so a caller can put a condition in front of an
  // entry.
  const alternatives = (options.alternatives ?? [options.alternative]).filter((entry) => !!entry)
  // The first one with at least one choice gets the select; an empty list of choices leaves an
  // ordinary button.
  const choosing = alternatives.find((entry) => entry.choices?.length)
  const plain = alternatives.filter((entry) => entry !== choosing && !entry.loses)
  const losing = alternatives.filter((entry) => entry !== choosing && entry.loses)
  const danger = tone === 'danger'
  // An accent may be close to red: beside an answer that loses something, no other one has a colour.
  const isOtherRed = alternatives.some((entry) => entry.loses)
  const otherLook = equalAnswers || danger || isOtherRed ? 'secondary' : 'soft'
  const Icon = danger ? Trash2 : HelpCircle
  // Blanks around the typed word and its case do not matter: ' Delete ' passes for 'delete'.
  // Without a word to type this is true from the start.
  const isTyped = !typeToConfirm || typed.trim().toLowerCase() === typeToConfirm.toLowerCase()

  // Plain and losing answers come without a `choice`, and undefined leaves the button enabled. The
  // empty string is the placeholder of the select and disables the button until something is
  // chosen.
  const answerWith = (entry: ConfirmAlternative, choice?: string) => (
    <Button
      key={entry.label}
      variant={entry.loses ? 'quiet' : otherLook}
      className={entry.loses ? styles.losing : undefined}
      disabled={choice === ''}
      onClick={() => {
        // The work is started, not awaited, and `finally` sees to it that the question is answered
        // even when `onSelect` throws at once.
        try {
          void Promise.resolve(entry.onSelect(choice))
        } finally {
          onResult(false)
        }
      }}
    >
      {entry.label}
    </Button>
  )

  const confirmButton = (
    <Button
      variant={equalAnswers || isOtherRed ? 'secondary' : danger ? 'danger' : 'primary'}
      disabled={!isTyped}
      onClick={() => onResult(true)}
    >
      {confirmLabel}
    </Button>
  )

  // Focus starts on cancel, or in the field when a word is wanted, so an Enter pressed too early
  // does not confirm.
  return (
    <Modal
      isOpen
      onClose={() => onResult(false)}
      size="sm"
      hideHeader
      labelledBy={`${id}-title`}
      comesByItself={options.comesByItself}
      initialFocus={typeToConfirm ? input : cancel}
    >
      <div className={styles.content} aria-describedby={body ? `${id}-body` : undefined}>
        <span className={`centred ${styles.icon}`} data-tone={danger ? 'danger' : 'neutral'}>
          <Icon size={20} />
        </span>
        <div className={styles.words}>
          <h2 id={`${id}-title`}>{title}</h2>
          {body && (
            <div id={`${id}-body`} dir="ltr" className={styles.text}>
              {body}
            </div>
          )}
        </div>
      </div>

      {typeToConfirm && (
        <div className={`column ${styles.question}`}>
          <label htmlFor={`${id}-word`}>
            Type <b>{typeToConfirm}</b> to continue
          </label>
          <TextInput
            ref={input}
            id={`${id}-word`}
            value={typed}
            onChange={setTyped}
            spellCheck={false}
            onKeyDown={(event) => {
              if (event.key === 'Enter') event.preventDefault()
            }}
          />
        </div>
      )}

      {choosing && (
        <div className={styles.choice}>
          <label htmlFor={`${id}-choice`}>{choosing.choiceLabel || 'Move to'}</label>
          <Select
            id={`${id}-choice`}
            value={chosen}
            onChange={setChosen}
            options={[
              { value: '', label: choosing.choicePlaceholder || 'Choose one' },
              ...(choosing.choices ?? []),
            ]}
          />
          {answerWith(choosing, chosen)}
        </div>
      )}

      <div className={`column ${styles.buttons}`} data-many={alternatives.length > 0 || undefined}>
        {plain.length > 0 && (
          <div className={styles.answers}>
            {plain.map((entry) => answerWith(entry))}
            {equalAnswers && confirmButton}
          </div>
        )}
        <div className={styles.answers}>
          <Button ref={cancel} variant={equalAnswers ? 'quiet' : 'secondary'} onClick={() => onResult(false)}>
            {cancelLabel}
          </Button>
          {!equalAnswers && confirmButton}
        </div>
        {losing.map((entry) => answerWith(entry))}
      </div>
    </Modal>
  )
}
