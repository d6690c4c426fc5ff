import { format } from 'date-fns'
import type { SafetyCopy } from '@bridge/appBridge.ts'
import { countLabel, formatClockTime } from '@/dates/dates.ts'
import { Button } from '@/ui/controls/Button.tsx'

export function copyTime({ at }: SafetyCopy): string {
  const time = new Date(at)
  return `${format(time, 'MMM d, yyyy')}, ${formatClockTime(time)}`
}

/** The ways back to before a restore; nothing for who has never restored. */
export function SafetyCopies({
  copies,
  isBusy,
  onGoBack,
}: {
  readonly copies: readonly SafetyCopy[]
  readonly isBusy: boolean
  readonly onGoBack: (copy: SafetyCopy) => void
}) {
  if (copies.length === 0) return null
  return (
    <ul aria-label="Copies from before a restore">
      {copies.map((copy) => (
        <li key={copy.file} className="row">
          <span className="caption">
            Before the restore of {copyTime(copy)}: {countLabel(copy.rows, 'item')}
          </span>
          <Button size="sm" variant="quiet" aria-disabled={isBusy} onClick={() => onGoBack(copy)}>
            Go back to it
          </Button>
        </li>
      ))}
    </ul>
  )
}
