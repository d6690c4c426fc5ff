import { useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { afterPaint } from '@/ui/page/afterPaint.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { useStored } from '@/store/storedValue.ts'
import { closeDay, closedDay, reopenDay } from '@/wellness/evening/dayClosing.ts'
import type { NowCard } from '../dayCycle.ts'
import { DayStrip } from './DayStrip.tsx'
import { Greeting } from './Greeting.tsx'
import { RightNowHero } from './RightNowHero.tsx'
import styles from './TodayPage.module.css'
import { useArrangement } from './useArrangement.ts'
import { useDay, type Day } from './useDay.ts'
import { useTodayActions } from './useTodayActions.ts'

// The page is the first one that the window shows, so that what to do now comes before everything else.
const DayCards = afterPaint(() => import('./DayCards.tsx').then((m) => m.DayCards))
const CloseDayDialog = afterPaint(() => import('./CloseDayDialog.tsx').then((m) => m.CloseDayDialog))

/** Answers "what now?" for this moment of the day. */
export function TodayPage() {
  const navigate = useNavigate()
  const day = useDay(useNow())
  const actions = useTodayActions()
  const arrangement = useArrangement()
  const { isArranging, isHidden } = arrangement
  const [closed] = useStored(closedDay)
  /** The day as it was when the sheet came up: it stays that day's, however late it gets. */
  const [closing, setClosing] = useState<Day | null>(null)
  const [picking, setPicking] = useState(false)

  function pickTasks(): void {
    const card = document.querySelector('[data-card="tasks"]')
    // Whoever has hidden the card picks on the tasks page.
    if (!card) return void navigate('/tasks?focus=true')
    setPicking(true)
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches
    card.scrollIntoView({ behavior: isCalm ? 'auto' : 'smooth', block: 'center' })
  }

  function act(card: NowCard): void {
    switch (card.action) {
      case 'focusTask':
        return actions.startTask(card.payload)
      case 'openFocus':
        return actions.openFocus()
      case 'openCalendar':
        return void navigate('/calendar')
      case 'checkHabit':
        return actions.toggleHabit(card.payload)
      case 'plan':
        return pickTasks()
      case 'closeDay':
        return setClosing(day)
      case 'reopenDay':
        return reopenDay()
    }
  }

  return (
    <div className={styles.page}>
      <Greeting now={day.now} phase={day.phase} />
      <RightNowHero day={day} closedToday={closed === day.ending.day} disabled={isArranging} onAct={act}>
        {!isHidden('dayStrip') && <DayStrip {...day} onFocus={actions.startFocus} />}
      </RightNowHero>
      <DayCards
        day={day}
        actions={actions}
        arrangement={arrangement}
        picking={picking}
        onPicking={setPicking}
      />
      {closing && (
        <CloseDayDialog
          day={closing}
          onDismiss={() => setClosing(null)}
          onCarryOver={actions.carryOver}
          onClosed={(next) => {
            closeDay(closing.ending.day)
            setClosing(null)
            if (next === 'write') void navigate('/diary?new=evening')
          }}
        />
      )}
    </div>
  )
}
