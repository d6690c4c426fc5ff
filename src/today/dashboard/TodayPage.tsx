import { useState, type CSSProperties, type ReactNode } from 'react'
import { useNavigate } from 'react-router-dom'
import { applyCalendarPrefs } from '@/dates/dates.ts'
import { useTimer } from '@/focus/timerStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useRows } from '@/store/useRows.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { SlidersHorizontal } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { CaptureNotesCard } from '../cards/CaptureNotesCard.tsx'
import { FocusRingCard } from '../cards/FocusRingCard.tsx'
import { GoalsTodayCard } from '../cards/GoalsTodayCard.tsx'
import { HabitsTodayCard } from '../cards/HabitsTodayCard.tsx'
import { SoonTeaser } from '../cards/SoonTeaser.tsx'
import { TodaysThreeCard } from '../cards/TodaysThreeCard.tsx'
import { WellnessCheckinCard } from '../cards/WellnessCheckinCard.tsx'
import { closeDay, isDayClosed, reopenDay, type NowCard, type SectionId } from '../dayCycle.ts'
import { CloseDayDialog } from './CloseDayDialog.tsx'
import { DashboardCard } from './DashboardCard.tsx'
import { DayStrip } from './DayStrip.tsx'
import { RightNowHero } from './RightNowHero.tsx'
import styles from './TodayPage.module.css'
import { recentNotes } from './todayRows.ts'
import { useArrangement } from './useArrangement.ts'
import { useDay } from './useDay.ts'
import { useTodayActions } from './useTodayActions.ts'

/** Answers "what now?" for this moment of the day. */
export function TodayPage() {
  applyCalendarPrefs(useSettings().settings.general)
  const navigate = useNavigate()
  const now = useNow()
  const day = useDay(now)
  const notes = useRows(recentNotes, (rows) => rows.notes)
  const { dailyGoalHours, setDailyGoalHours } = useTimer((timer) => ({
    dailyGoalHours: timer.dailyGoalHours,
    setDailyGoalHours: timer.setDailyGoalHours,
  }))
  const actions = useTodayActions()
  const { isArranging, setArranging, isHidden, toggle, move, sections } = useArrangement()
  const [closedDay, setClosedDay] = useState(() => (isDayClosed(day.today) ? day.today : null))
  const [isClosing, setClosing] = useState(false)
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
        return setClosing(true)
      case 'reopenDay':
        reopenDay()
        return setClosedDay(null)
    }
  }

  const cards: Readonly<Record<SectionId, () => ReactNode>> = {
    tasks: () =>
      !day.isReading.tasks && (
        <TodaysThreeCard
          now={now}
          focus={day.focus}
          suggestions={day.suggestions}
          picking={picking}
          onPicking={setPicking}
          onPick={actions.pickTask}
          onDone={actions.finishTask}
          onStart={actions.startTask}
        />
      ),
    habits: () =>
      !day.isReading.habits && <HabitsTodayCard habits={day.habitsToday} onToggle={actions.toggleHabit} />,
    dailyProgress: () => (
      <FocusRingCard
        minutes={day.minutesToday}
        goalHours={dailyGoalHours}
        week={day.week}
        onGoal={setDailyGoalHours}
      />
    ),
    goals: () =>
      !day.isReading.goals && (
        <GoalsTodayCard rows={day.goalRows} isSending={actions.isSending} onDoToday={actions.doStepToday} />
      ),
    dailyArticle: () => <WellnessCheckinCard now={now} today={day.today} />,
    notes: () => <CaptureNotesCard notes={notes} onAddTask={actions.addTask} />,
  }

  return (
    <div className={styles.page}>
      <RightNowHero day={day} closedToday={closedDay === day.today} disabled={isArranging} onAct={act}>
        {!isHidden('dayStrip') && <DayStrip {...day} onFocus={actions.startFocus} />}
      </RightNowHero>

      <div className={styles.bar} data-arranging={isArranging || undefined}>
        {isArranging ? (
          <>
            <p>Move cards up or down, or hide the ones you don&apos;t use. Changes save right away.</p>
            <Checkbox checked={!isHidden('dayStrip')} onChange={() => toggle('dayStrip')}>
              Show the day timeline
            </Checkbox>
            <Button variant="soft" onClick={() => setArranging(false)}>
              Done
            </Button>
          </>
        ) : (
          <Button size="sm" variant="quiet" icon={SlidersHorizontal} onClick={() => setArranging(true)}>
            Customize
          </Button>
        )}
      </div>

      <div className={styles.grid}>
        {[0, 1].map((column) => (
          <div key={column} className={styles.column}>
            {sections.map(
              (section, position) =>
                position % 2 === column && (
                  <div key={section.id} style={{ order: position } as CSSProperties}>
                    <DashboardCard
                      section={section}
                      hidden={isHidden(section.id)}
                      first={position === 0}
                      last={position === sections.length - 1}
                      tools={isArranging ? { onMove: move, onToggle: toggle } : null}
                    >
                      {cards[section.id]()}
                    </DashboardCard>
                  </div>
                ),
            )}
          </div>
        ))}
      </div>
      <SoonTeaser />

      {isClosing && (
        <CloseDayDialog
          doneToday={day.doneToday}
          habitsKept={day.habits.filter((habit) => habit.completedToday)}
          minutes={day.minutesToday}
          openFocus={day.focus.open}
          onDismiss={() => setClosing(false)}
          onCarryOver={actions.carryOver}
          onClosed={(next) => {
            closeDay(day.today)
            setClosedDay(day.today)
            setClosing(false)
            if (next === 'write') void navigate('/diary?new=evening')
          }}
        />
      )}
    </div>
  )
}
