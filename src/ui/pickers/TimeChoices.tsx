import type { Ref } from 'react'
import { atMinutes, calendarClockOptions, formatClockTime } from '@/dates/dates.ts'
import { Chip, ChipRow } from '../controls/Chip.tsx'
import { TextInput } from '../controls/TextInput.tsx'
import { whenLeft } from '../page/whenLeft.ts'
import { endOfDayMinutes } from './pickerValue.ts'
import styles from './TimeChoices.module.css'

type TimeChoicesProps = {
  readonly times: readonly number[]
  /** Minutes after midnight. */
  readonly value: number | null
  readonly withNoTime: boolean
  readonly onPick: (minutes: number) => void
  readonly typedField: Ref<HTMLInputElement>
  readonly typed: string
  readonly onType: (text: string) => void
  /** It was no time. */
  readonly isRefused: boolean
  /** The field is left. */
  readonly onTyped: () => void
  readonly onEnter: () => void
}

const noDay = new Date(2000, 0, 1)

export function TimeChoices(props: TimeChoicesProps) {
  const { times, value, withNoTime, onPick, typedField, typed, onType, isRefused, onTyped, onEnter } = props
  const example = calendarClockOptions.hour12 ? '9:30 pm' : '21:30'
  return (
    <div className={`column ${styles.column}`}>
      <ChipRow label="Time" className={styles.chips}>
        {withNoTime && (
          <Chip selected={value === endOfDayMinutes} onClick={() => onPick(endOfDayMinutes)}>
            No time
          </Chip>
        )}
        {times.map((minutes) => (
          <Chip key={minutes} selected={value === minutes} onClick={() => onPick(minutes)}>
            {formatClockTime(atMinutes(noDay, minutes))}
          </Chip>
        ))}
      </ChipRow>
      <TextInput
        ref={typedField}
        size="sm"
        aria-label="Type a time"
        placeholder={`Type ${example}`}
        aria-invalid={isRefused || undefined}
        value={typed}
        onChange={onType}
        onBlur={whenLeft(onTyped)}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return
          event.preventDefault()
          event.stopPropagation()
          onEnter()
        }}
      />
      {isRefused && (
        <p role="alert" className={`caption ${styles.refusal}`}>
          That is not a time. Try {example}.
        </p>
      )}
    </div>
  )
}
