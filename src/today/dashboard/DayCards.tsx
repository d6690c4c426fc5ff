import type { ReactNode } from 'react'
import { useStore } from 'zustand'
import { useTidyNotes } from '@/notes/useTidyNotes.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import { useRows } from '@/store/useRows.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { SlidersHorizontal } from '@/ui/icons/icons.tsx'
import { usePainted } from '@/ui/page/usePainted.ts'
import { CaptureNotesCard } from '../cards/CaptureNotesCard.tsx'
import { FocusRingCard } from '../cards/FocusRingCard.tsx'
import { GoalsTodayCard } from '../cards/GoalsTodayCard.tsx'
import { HabitsTodayCard } from '../cards/HabitsTodayCard.tsx'
import { SoonTeaser } from '../cards/SoonTeaser.tsx'
import { TodaysThreeCard } from '../cards/TodaysThreeCard.tsx'
import { WellnessCheckinCard } from '../cards/WellnessCheckinCard.tsx'
import type { SectionId } from '../dayCycle.ts'
import { DashboardCard } from './DashboardCard.tsx'
import styles from './DayCards.module.css'
import { recentNotes } from './todayRows.ts'
import type { Arrangement } from './useArrangement.ts'
import type { Day } from './useDay.ts'
import type { TodayActions } from './useTodayActions.ts'

type DayCardsProps = {
  readonly day: Day
  readonly actions: TodayActions
  readonly arrangement: Arrangement
  readonly picking: boolean
  readonly onPicking: (picking: boolean) => void
}

/** The others lie out of sight when the page opens. */
const firstCards = 2

/** The cards below the hero, and what arranges them. */
export function DayCards(props: DayCardsProps) {
  const painted = usePainted()
  const { isArranging, sections, isHidden, move, toggle } = props.arrangement
  const shown = painted ? sections : sections.slice(0, firstCards)
  const cards = useCards(props)
  return (
    <>
      <ArrangingBar {...props.arrangement} />
      <div className={styles.grid}>
        {[0, 1].map((column) => (
          <div key={column} className={`column ${styles.column}`}>
            {shown.map(
              (section, position) =>
                position % 2 === column && (
                  <DashboardCard
                    key={section.id}
                    section={section}
                    position={position}
                    last={position === sections.length - 1}
                    hidden={isHidden(section.id)}
                    tools={isArranging ? { onMove: move, onToggle: toggle } : null}
                  >
                    {cards[section.id]()}
                  </DashboardCard>
                ),
            )}
          </div>
        ))}
      </div>
      {painted && <SoonTeaser />}
    </>
  )
}

const ArrangingBar = ({ isArranging, setArranging, isHidden, toggle }: Arrangement) => (
  <div className={`row ${styles.bar}`} data-arranging={isArranging || undefined}>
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
)

/** What stands in each card; nothing until its rows have been read. */
function useCards({
  day,
  actions,
  picking,
  onPicking,
}: DayCardsProps): Readonly<Record<SectionId, () => ReactNode>> {
  const notes = useRows(recentNotes, (rows) => rows.notes)
  const areNotesRead = useStore(recentNotes.state, ({ loading, error }) => !loading && !error)
  useTidyNotes()
  const { dailyGoalHours, setDailyGoalHours } = useTimer((timer) => ({
    dailyGoalHours: timer.dailyGoalHours,
    setDailyGoalHours: timer.setDailyGoalHours,
  }))
  const { now, isReading } = day
  return {
    tasks: () =>
      !isReading.tasks && (
        <TodaysThreeCard
          now={now}
          focus={day.focus}
          suggestions={day.suggestions}
          picking={picking}
          onPicking={onPicking}
          onPick={actions.pickTask}
          onDone={actions.finishTask}
          onStart={actions.startTask}
        />
      ),
    habits: () =>
      !isReading.habits && <HabitsTodayCard habits={day.habitsToday} onToggle={actions.toggleHabit} />,
    dailyProgress: () => (
      <FocusRingCard
        minutes={day.minutesToday}
        goalHours={dailyGoalHours}
        week={day.week}
        onGoal={setDailyGoalHours}
      />
    ),
    goals: () =>
      !isReading.goals && (
        <GoalsTodayCard rows={day.goalRows} isSending={actions.isSending} onDoToday={actions.doStepToday} />
      ),
    dailyArticle: () => <WellnessCheckinCard now={now} today={day.today} />,
    notes: () => <CaptureNotesCard notes={notes} areNotesRead={areNotesRead} onAddTask={actions.addTask} />,
  }
}
