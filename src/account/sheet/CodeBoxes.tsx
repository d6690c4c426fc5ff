import { useLayoutEffect, useRef, type KeyboardEvent } from 'react'
import { CODE_LENGTH } from '@bridge/account.ts'
import styles from './CodeBoxes.module.css'
import { eraseBefore, fillFrom, typeInto, type CodeChange } from './codeText.ts'

type CodeBoxesProps = {
  readonly value: string
  readonly onChange: (code: string) => void
  readonly disabled: boolean
  readonly invalid: boolean
}

const boxes = Array.from({ length: CODE_LENGTH }, (_, box) => box)

/** One box for each digit. A pasted code fills them all. */
export function CodeBoxes({ value, onChange, disabled, invalid }: CodeBoxesProps) {
  const inputs = useRef<(HTMLInputElement | null)[]>([])
  /** A wrong code is emptied while the boxes cannot take the focus. */
  const isEmpty = value === ''
  useLayoutEffect(() => {
    if (isEmpty && !disabled) inputs.current[0]?.focus()
  }, [isEmpty, disabled])

  const moveTo = (box: number) => {
    inputs.current[box]?.focus()
    inputs.current[box]?.select()
  }
  const take = (change: CodeChange | null) => {
    if (!change) return
    onChange(change.code)
    moveTo(change.next)
  }
  const onKeyDown = (event: KeyboardEvent, box: number) => {
    if (event.key === 'Backspace' && box > 0 && !value[box]) {
      event.preventDefault()
      take(eraseBefore(value, box))
    } else if (event.key === 'ArrowLeft' || event.key === 'ArrowRight') {
      event.preventDefault()
      moveTo(Math.max(0, Math.min(box + (event.key === 'ArrowLeft' ? -1 : 1), CODE_LENGTH - 1)))
    }
  }

  return (
    <div role="group" aria-label={`${CODE_LENGTH}-digit code`} className={styles.boxes}>
      {boxes.map((box) => (
        <input
          key={box}
          ref={(input) => {
            inputs.current[box] = input
          }}
          aria-label={`Digit ${box + 1} of ${CODE_LENGTH}`}
          aria-invalid={invalid || undefined}
          className={styles.box}
          inputMode="numeric"
          autoComplete={box === 0 ? 'one-time-code' : 'off'}
          maxLength={CODE_LENGTH}
          value={value[box] ?? ''}
          disabled={disabled}
          onFocus={(event) => event.target.select()}
          onChange={(event) => take(typeInto(value, box, event.target.value))}
          onPaste={(event) => {
            event.preventDefault()
            take(fillFrom('', 0, event.clipboardData.getData('text')))
          }}
          onKeyDown={(event) => onKeyDown(event, box)}
        />
      ))}
    </div>
  )
}
