/*
 * Provides the dismissible messages of the habits page, all built on one card with a close button.
 * They keep no state and do not decide when to appear: the parent renders them and reacts to
 * `onClose`.
 */
import type { ReactNode } from 'react'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { X } from '@/ui/icons/icons.tsx'
import type { HabitWithStats } from '../habit.ts'
import { HabitGlyph } from '../HabitGlyph.tsx'
import styles from './HabitsPage.module.css'

/**
 * The shared frame. The close button shows just an icon, so `closeLabel` is its accessible name
 * and says what closing means in that note.
 */
const Note = ({
  closeLabel,
  onClose,
  children,
}: {
  readonly closeLabel: string
  readonly onClose: () => void
  readonly children: ReactNode
}) => (
  <Card tone="sunken" className={styles.note}>
    <div className={`grow ${styles.noteBody}`}>{children}</div>
    <IconButton size="sm" label={closeLabel} icon={X} onClick={onClose} />
  </Card>
)

/** After a streak has broken. */
const stillCounting = (checkIns: number) =>
  checkIns === 1 ? 'your check-in still counts' : `all ${checkIns} check-ins still count`

export const WelcomeBack = ({
  broken,
  onClose,
}: {
  /**
   * Should hold at least one habit, as an empty array would read like several. A single habit is
   * named with its count: 1 gives "your check-in still counts" and 12 gives "all 12 check-ins
   * still count". For more habits the text names none of them.
   */
  readonly broken: readonly HabitWithStats[]
  readonly onClose: () => void
}) => (
  <Note closeLabel="Dismiss" onClose={onClose}>
    <p>
      <b>Welcome back.</b>{' '}
      {broken.length === 1 ? (
        <>
          Your streak on <em>{broken[0]!.title}</em> reset, but {stillCounting(broken[0]!.stats.totalDone)}.
        </>
      ) : (
        "A few streaks reset, but every check-in you've done still counts."
      )}{' '}
      Today is a fresh start.
    </p>
  </Note>
)

export const WeeklyReview = ({
  habits,
  onEdit,
  onClose,
}: {
  /**
   * The habits that went badly, already chosen by the caller. Just the first three are shown, so
   * put the most important ones in front. An empty array is a valid result and gives the message
   * that all is on track. The rate is a share from 0 to 1: 0.456 reads as 46%, and a missing one
   * as 0%.
   */
  readonly habits: readonly HabitWithStats[]
  readonly onEdit: (habit: HabitWithStats) => void
  readonly onClose: () => void
}) => (
  <Note closeLabel="Done reviewing" onClose={onClose}>
    <p className={`caption ${styles.caption}`}>Weekly review</p>
    {habits.length === 0 ? (
      <p>Every habit is on track. Keep the same plan this week.</p>
    ) : (
      <>
        <p>
          These have been hard lately. A habit that keeps getting missed is usually too big or badly cued, not
          a sign you lack discipline.
        </p>
        <ul className={styles.review}>
          {habits.slice(0, 3).map((habit) => (
            <li key={habit.id} className="row" data-hue={habit.color || 'teal'}>
              <HabitGlyph emoji={habit.emoji} />
              <span dir="ltr">
                {habit.title} · {Math.round((habit.stats.rate30 ?? 0) * 100)}% of scheduled days
              </span>
              <Button size="sm" onClick={() => onEdit(habit)}>
                Make it easier
              </Button>
            </li>
          ))}
        </ul>
      </>
    )}
  </Note>
)

/**
 * Takes no habits, since the text explains the check-in controls in general.
 */
export const ActionsTip = ({ onClose }: { readonly onClose: () => void }) => (
  <Note closeLabel="Got it" onClose={onClose}>
    <p>
      Press <b>Check in</b> (or tap the circle) when you did the tiny version. That&apos;s enough, and it
      keeps your streak. The ring around the circle shows how strong the habit is getting. <b>Did more</b> is
      for good days when you went further. Both count.
    </p>
  </Note>
)
