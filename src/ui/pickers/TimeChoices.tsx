import { atMinutes, calendarClockOptions, formatClockTime } from '@/dates/dates.ts'
import { Chip, ChipRow } from '../controls/Chip.tsx'
import { TextInput } from '../controls/TextInput.tsx'
import { endOfDayMinutes } from './pickerValue.ts'
import styles from './TimeChoices.module.css'

type TimeChoicesProps = {
  readonly times: readonly number[]
  /** Minutes after midnight. */
  readonly value: number | null
  readonly withNoTime: boolean
  readonly onPick: (minutes: number) => void
  readonly typed: string
  readonly onType: (text: string) => void
  /** The typed text is finished. */
  readonly onTyped: () => void
}

const noDay = new Date(2000, 0, 1)

export function TimeChoices(props: TimeChoicesProps) {
  const { times, value, withNoTime, onPick, typed, onType, onTyped } = props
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
        size="sm"
        aria-label="Type a time"
        placeholder={calendarClockOptions.hour12 ? 'Type 9:30 pm' : 'Type 21:30'}
        value={typed}
        onChange={onType}
        onBlur={onTyped}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return
          event.preventDefault()
          event.stopPropagation()
          onTyped()
        }}
      />
    </div>
  )
}
