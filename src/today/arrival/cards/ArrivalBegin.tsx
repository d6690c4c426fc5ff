import { useState } from 'react'
import { dayKey, truncateText } from '@/dates/dates.ts'
import { focusStartRequest } from '@/tasks/item/focusStart.ts'
import type { Task } from '@/tasks/task.ts'
import { todayFocusCounts } from '@/tasks/taskStats.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { Moon, Play } from '@/ui/icons/icons.tsx'
import { picksForToday } from '@/wellness/evening/eveningRoutine.ts'
import { eveningRoutineValue } from '@/wellness/evening/eveningRoutineValue.ts'
import type { ArrivalCardProps } from './cardProps.ts'
import { ArrivalPickRow } from './ArrivalPickRow.tsx'
import styles from './cards.module.css'
import { MainAction } from './MainAction.tsx'

const shownTasks = 3
const titleLength = 28

/** What the evening before has already decided. */
function LastNight({ open }: { readonly open: readonly Task[] }) {
  const [picks] = useState(() => picksForToday(eveningRoutineValue.get(), dayKey()))
  const picked = open.filter(({ id }) => picks.includes(id))
  if (picked.length === 0) return null
  return (
    <p className={styles.lastNight}>
      <Moon size={14} /> You picked {picked.length === 1 ? 'this' : 'these'} last night:{' '}
      {picked.map(({ title }) => title).join(' · ')}
    </p>
  )
}

export function ArrivalBegin({ leaveFor }: ArrivalCardProps) {
  const open = useTasks(({ tasks, completions }) => todayFocusCounts({ tasks, completions }).open)
  const [choice, setChoice] = useState<string>()
  const shown = open.slice(0, shownTasks)
  const chosen = shown.find(({ id }) => id === choice) ?? shown[0]

  if (!chosen)
    return (
      <section className={styles.card}>
        <h2>Today&apos;s list is done.</h2>
        <p>That is a good day&apos;s work. What is left can be a gift to yourself.</p>
        <MainAction onClick={() => leaveFor('/')}>Open Today</MainAction>
      </section>
    )
  return (
    <section className={styles.card}>
      <h2>Your day is set.</h2>
      <p>{open.length === 1 ? 'One thing is waiting for you.' : 'Begin with one. The others will wait.'}</p>
      <LastNight open={open} />
      <ol className={styles.rows}>
        {shown.map((task, index) => (
          <ArrivalPickRow
            key={task.id}
            task={task}
            number={index + 1}
            isChoice
            isPicked={task === chosen}
            onPick={() => setChoice(task.id)}
          />
        ))}
      </ol>
      <MainAction icon={Play} onClick={() => leaveFor('/focus', focusStartRequest(chosen))}>
        Start with &quot;{truncateText(chosen.title, titleLength)}&quot;
      </MainAction>
    </section>
  )
}
