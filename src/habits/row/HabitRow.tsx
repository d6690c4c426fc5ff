import { memo } from 'react'
import { GroveFace } from '@/friends/GroveFace.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { Check, ChevronUp, Flame, Moon, Pause, RotateCcw, Undo2 } from '@/ui/icons/icons.tsx'
import { Menu } from '@/ui/pickers/index.tsx'
import type { Buddy } from '../buddies/sharedRooms.ts'
import type { HabitWithStats } from '../habit.ts'
import { HabitGlyph } from '../HabitGlyph.tsx'
import { parseSchedule } from '../habitSchedule.ts'
import { habitCueLine, intentionSentence, lowerFirstLetter, strengthLabel } from '../habitWords.ts'
import styles from './HabitRow.module.css'
import { HabitStrengthRing } from './HabitStrength.tsx'

type Act = (habit: HabitWithStats) => void

export type HabitRowProps = {
  readonly habit: HabitWithStats
  /** A moment after the check-in. */
  readonly justChecked?: boolean
  readonly buddies?: readonly Buddy[]
  readonly onCheck: Act
  readonly onMore: Act
  /** From "did more" back to a normal check-in. */
  readonly onLess: Act
  readonly onSkip: Act
  readonly onClear: Act
  readonly onOpen: Act
  readonly onPause: Act
}

const noBuddies: readonly Buddy[] = []

/** One habit of the day. */
export const HabitRow = memo(function HabitRow({
  habit,
  justChecked = false,
  buddies = noBuddies,
  onCheck,
  onMore,
  onLess,
  onSkip,
  onClear,
  onOpen,
  onPause,
}: HabitRowProps) {
  const { stats, title } = habit
  const { todayKind, strength, week } = stats
  const isDone = todayKind === 'done' || todayKind === 'more'
  const isMore = todayKind === 'more'
  const isRest = todayKind === 'skip'
  const isMissed = stats.missedLast && !isDone && !isRest
  const isWeekly = parseSchedule(habit).type === 'weekly'
  const tiny = (habit.tiny_version || title).trim()
  const toggle = () => (isDone ? onClear : onCheck)(habit)
  const weekText = `This week: ${week.done} of ${week.target}`

  return (
    <li
      className={`row ${styles.row}`}
      data-once
      data-hue={habit.color || 'teal'}
      data-done={isDone || undefined}
      data-rest={isRest || undefined}
      data-just-checked={justChecked || undefined}
    >
      <span
        className={styles.ring}
        aria-hidden
        title={`Strength ${Math.round(strength * 100)}% · ${strengthLabel(strength)}`}
        onClick={toggle}
      >
        <HabitStrengthRing
          strength={strength}
          done={isDone}
          skipped={isRest}
          missed={isMissed}
          glyph={<HabitGlyph emoji={habit.emoji} size={22} />}
        />
        {isMore && (
          <span className={`centred ${styles.moreBadge}`}>
            <ChevronUp size={12} strokeWidth={3} />
          </span>
        )}
      </span>
      <button type="button" className={`grow ${styles.main}`} onClick={() => onOpen(habit)}>
        <span className={`row ${styles.title}`}>
          <span>{title}</span>
          {isRest && <Pill>Rest day</Pill>}
        </span>
        {isDone ? (
          <span className={`hint ${styles.vote}`}>
            <span className="visually-hidden">{intentionSentence(habit)} </span>
            {habit.identity
              ? `+1 vote · someone who ${lowerFirstLetter(habit.identity)}`
              : 'Done. Tiny counts.'}
          </span>
        ) : (
          <span className={`hint ${styles.plan}`}>
            <b>Tiny:</b> {[tiny, habitCueLine(habit)].filter(Boolean).join(' · ')}
          </span>
        )}
        {isMissed && (
          <span className={`hint ${styles.plan}`}>
            Missed last time. Today&apos;s tiny version keeps it going.
          </span>
        )}
      </button>
      <div className={`row ${styles.side}`}>
        {buddies.length > 0 && <Buddies buddies={buddies} />}
        {isWeekly ? (
          <span className={styles.pips} title={weekText} role="img" aria-label={weekText}>
            {Array.from({ length: week.target }, (_, index) => (
              <span key={index} data-on={index < week.done || undefined} />
            ))}
          </span>
        ) : (
          stats.streak > 0 && <Streak length={stats.streak} unit={stats.unit} />
        )}
        {!isRest && (
          <button
            type="button"
            className={`caption ${styles.more}`}
            aria-pressed={isMore}
            aria-label="Did more"
            title={moreTitle(isMore, habit.full_version)}
            onClick={() => (isMore ? onLess : onMore)(habit)}
          >
            {isMore ? 'Did more ✓' : '↑ Did more'}
          </button>
        )}
        <Button
          size="sm"
          variant={isDone ? 'quiet' : 'secondary'}
          className={styles.check}
          aria-pressed={isDone}
          aria-label={isDone ? undefined : `Check in ${title}`}
          title={
            isDone ? 'Done today. Click to undo.' : `${isWeekly ? `${weekText}. ` : ''}Check in: ${tiny}`
          }
          onClick={toggle}
        >
          {isDone ? (
            <>
              <span className="visually-hidden">Undo {title}</span>
              <span className={`inline ${styles.resting}`} aria-hidden>
                <Check size={15} /> Done
              </span>
              <span className={`inline ${styles.pointed}`} aria-hidden>
                <Undo2 size={15} /> Undo
              </span>
            </>
          ) : (
            <>
              <Check size={15} /> Check in
            </>
          )}
        </Button>
        <Menu
          label={`More for ${title}`}
          items={[
            { label: 'Rest day (no streak loss)', icon: Moon, hidden: isRest, onClick: () => onSkip(habit) },
            {
              label: 'Clear today',
              icon: RotateCcw,
              hidden: todayKind === null,
              onClick: () => onClear(habit),
            },
            { label: 'Pause habit', icon: Pause, onClick: () => onPause(habit) },
          ]}
        />
      </div>
    </li>
  )
})

function moreTitle(isMore: boolean, full: string | null): string {
  if (isMore) return 'Did more today. Click to count it as a normal check-in.'
  return full ? `Did the full version: ${full}` : 'Went beyond the two-minute version'
}

function Streak({ length, unit }: { readonly length: number; readonly unit: string }) {
  const words = `${length} ${unit}${length === 1 ? '' : 's'}`
  return (
    <span className={`inline caption ${styles.streak}`} title={`Current streak: ${words}`}>
      <Flame size={14} /> {words}
    </span>
  )
}

const Buddies = ({ buddies }: { readonly buddies: readonly Buddy[] }) => (
  <span
    className={styles.buddies}
    role="group"
    aria-label={`Growing with ${buddies.map(({ name }) => name).join(', ')}`}
  >
    {buddies.slice(0, 3).map(({ userId, name, avatar, today }) => (
      <span key={userId} title={today ? `${name} checked in today` : name} data-today={today || undefined}>
        <GroveFace value={avatar} name={name} size={22} />
      </span>
    ))}
  </span>
)
