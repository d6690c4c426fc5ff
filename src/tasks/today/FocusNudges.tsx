import { Button, IconButton } from '@/ui/controls/Button.tsx'
import {
  CalendarClock,
  Clock,
  Hourglass,
  Layers,
  Sunrise,
  X,
  Zap,
  type IconComponent,
} from '@/ui/icons/icons.tsx'
import styles from './FocusNudges.module.css'
import type { TaskNudge } from '../taskRules.ts'

const nudgeIcons: Readonly<Partial<Record<TaskNudge['kind'], IconComponent>>> = {
  'start-now': Zap,
  'was-due': CalendarClock,
  'over-budget': Hourglass,
  'energy-first': Sunrise,
  'full-day': Layers,
}

type FocusNudgesProps = {
  readonly nudges: readonly TaskNudge[]
  readonly onAction: (nudge: TaskNudge) => void
  readonly onDismiss: (nudge: TaskNudge) => void
}

/** Advice for the day, each a quiet line. */
export function FocusNudges({ nudges, onAction, onDismiss }: FocusNudgesProps) {
  if (nudges.length === 0) return null
  return (
    <ul aria-label="Suggestions" className={`column ${styles.nudges}`}>
      {nudges.map((nudge) => {
        const Icon = nudgeIcons[nudge.kind] ?? Clock
        return (
          <li key={nudge.id} className={`row hint ${styles.nudge}`} data-tone={nudge.tone}>
            <Icon size={16} />
            <p dir="ltr">{nudge.text}</p>
            {nudge.action && (
              <Button size="sm" variant="quiet" onClick={() => onAction(nudge)}>
                {nudge.action === 'focus' ? 'Start' : 'New date'}
              </Button>
            )}
            <IconButton
              size="sm"
              icon={X}
              label="Dismiss suggestion"
              title="Dismiss for today"
              tooltip={false}
              onClick={() => onDismiss(nudge)}
            />
          </li>
        )
      })}
    </ul>
  )
}
