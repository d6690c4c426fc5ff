import { format } from 'date-fns'
import { useState, type ReactNode } from 'react'
import { useTimer } from '@/timer/timerStore.tsx'
import { useProfile } from '@/settings/profile.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Calendar, Check, Moon, Play, Plus, RotateCcw, Sun, Sunrise } from '@/ui/icons/icons.tsx'
import type { DayPhase } from '@/dates/dayPhase.ts'
import { buildNowCards, greetingFor, habitsForPhase, type NowCard } from '../dayCycle.ts'
import styles from './RightNowHero.module.css'
import { SunPath } from './SunPath.tsx'
import type { Day } from './useDay.ts'

const phaseIcons = { morning: Sunrise, day: Sun, evening: Moon } as const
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

/** The greeting and one thing to do now. */
export function RightNowHero({ day, children, ...suggestion }: HeroProps) {
  const { profile } = useProfile()
  const { now, phase, timeline } = day
  const [firstName] = profile.name.trim().split(/\s+/)
  const Icon = phaseIcons[phase]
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
        <header className={styles.greeting}>
          <h1>
            <Icon size={20} />
            <span>
              {greetingFor(now)}
              {firstName && `, ${firstName}`}
            </span>
          </h1>
          <p>{format(now, 'EEEE, MMMM d')}</p>
          {profile.mission && <p className={styles.mission}>{profile.mission}</p>}
        </header>
        <div className={styles.sky}>
          <SunPath phase={phase} progress={progress} />
        </div>
        <Suggestion key={String(suggestion.closedToday)} day={day} {...suggestion} />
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
  const { now, phase, occurrences, focus, open, habitsToday, isReading } = day
  const cards = buildNowCards({
    now,
    phase,
    timer,
    events: occurrences,
    focusOpen: focus.open,
    focusDoneCount: focus.done,
    pendingCount: open.length,
    habitsDue: habitsForPhase(habitsToday, phase),
    closedToday,
  })
  const shown = position % cards.length
  const card = cards[shown]!
  // Better nothing for a moment than a card that gives way to another.
  if (isReading.tasks || isReading.events || (isReading.habits && card.kind === 'clear'))
    return <div className={styles.now} />
  return (
    <div className={styles.now}>
      <div className={styles.words}>
        <p className={styles.eyebrow}>{card.eyebrow}</p>
        {/* Not the detail: it counts down while a session runs. */}
        <h2 aria-live="polite">
          <span key={card.id}>{card.title}</span>
        </h2>
        <p className={styles.detail}>{card.detail}</p>
      </div>
      <div className={styles.actions}>
        <Button
          variant="primary"
          size="lg"
          icon={actionIcons[card.action]}
          disabled={disabled}
          onClick={() => onAct(card)}
        >
          {card.actionLabel}
        </Button>
        {cards.length > 1 && (
          <Button variant="quiet" size="lg" disabled={disabled} onClick={() => setPosition(shown + 1)}>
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
