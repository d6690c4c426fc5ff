import { useState, type ReactNode } from 'react'
import { useTimer } from '@/timer/timerStore.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Calendar, Check, Moon, Play, Plus, RotateCcw } from '@/ui/icons/icons.tsx'
import type { DayPhase } from '@/dates/dayPhase.ts'
import { buildNowCards, habitsForPhase, type NowCard } from '../dayCycle.ts'
import { useHasDayToClose } from '../onboardingStore.ts'
import styles from './RightNowHero.module.css'
import { SunPath } from './SunPath.tsx'
import type { Day } from './useDay.ts'

/** The words in the light of each part of the day. */
const phaseHues = { morning: 'coral', day: 'amber', evening: 'violet' } as const satisfies Record<
  DayPhase,
  string
>

const actionIcons = {
  focusTask: Play,
  openFocus: Play,
  checkHabit: Check,
  plan: Plus,
  closeDay: Moon,
  openCalendar: Calendar,
  reopenDay: RotateCcw,
} as const satisfies Record<NowCard['action'], unknown>

type HeroProps = {
  readonly day: Day
  readonly closedToday: boolean
  readonly disabled: boolean
  readonly onAct: (card: NowCard) => void
  /** The day's hours. */
  readonly children: ReactNode
}

/** One thing to do now. */
export function RightNowHero({ day, children, ...suggestion }: HeroProps) {
  const { phase, timeline } = day
  const progress = timeline.nowPct === null ? (phase === 'morning' ? 0 : 1) : timeline.nowPct / 100
  return (
    <section
      className={styles.hero}
      data-tour="today-now"
      data-phase={phase}
      data-hue={phaseHues[phase]}
      aria-label="Right now"
    >
      <div className={styles.top}>
        <Suggestion key={String(suggestion.closedToday)} day={day} {...suggestion} />
        <div className={styles.sky}>
          <SunPath phase={phase} progress={progress} />
        </div>
      </div>
      {children}
    </section>
  )
}

/** What runs now; it changes with every second, so that only the suggestion is drawn with it. */
const useFocusSession = () =>
  useTimer(({ isActive, mode, sessionType, timeLeft, formatTime, linkedTask }) =>
    isActive && mode === 'running' && sessionType === 'focus'
      ? { left: formatTime(timeLeft), taskTitle: linkedTask?.title ?? null }
      : null,
  )

function Suggestion({ day, closedToday, disabled, onAct }: Omit<HeroProps, 'children'>) {
  const timer = useFocusSession()
  /** Closing the day and opening it again begin with the first card. */
  const [position, setPosition] = useState(0)
  const { now, phase, occurrences, focus, ending, open, habitsToday, isReading } = day
  const hasDayToClose = useHasDayToClose(day)
  const cards = buildNowCards({
    now,
    phase,
    timer,
    events: occurrences,
    focusOpen: ending.open,
    focusDoneCount: focus.done,
    pendingCount: open.length,
    habitsDue: habitsForPhase(habitsToday, phase),
    hasDayToClose,
    closedToday,
    isNextDayPlanned: day.isNextDayPlanned,
  })
  const shown = position % cards.length
  const card = cards[shown]!
  // Better nothing for a moment than a card that gives way to another.
  if (isReading.now || (isReading.habits && card.kind === 'clear'))
    return <div className={`column ${styles.now}`} />
  return (
    <div className={`column ${styles.now}`}>
      <div className={styles.words}>
        <p className={styles.eyebrow}>{card.eyebrow}</p>
        {/* Not the detail: it counts down while a session runs. */}
        <h2 aria-live="polite">
          <span key={card.id}>{card.title}</span>
        </h2>
        <p dir="ltr" className={`clamp ${styles.detail}`}>
          {card.detail}
        </p>
      </div>
      <div className="wrap">
        <Button
          variant={card.action === 'reopenDay' ? 'secondary' : 'primary'}
          size="lg"
          icon={actionIcons[card.action]}
          className={styles.act}
          disabled={disabled}
          // The next card has the same button.
          data-once
          onClick={() => onAct(card)}
        >
          {card.actionLabel}
        </Button>
        {cards.length > 1 && (
          <Button
            variant="quiet"
            size="lg"
            data-every-press
            disabled={disabled}
            onClick={() => setPosition(shown + 1)}
          >
            Something else
            <span className={styles.count}>
              {shown + 1} of {cards.length}
            </span>
          </Button>
        )}
      </div>
    </div>
  )
}
