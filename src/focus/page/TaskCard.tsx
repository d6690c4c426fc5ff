import { formatMinutes } from '@/dates/dates.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { ListTodo, X } from '@/ui/icons/icons.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { useTimer } from '@/timer/timerStore.tsx'
import styles from './SideCards.module.css'
import { useFocusTask } from './useFocusTask.ts'

type TaskCardProps = { readonly focusedMinutes: number; readonly onChoose: () => void }

export function TaskCard({ focusedMinutes, onChoose }: TaskCardProps) {
  const { mode, sessionType, setLinkedTask } = useTimer()
  const task = useFocusTask()
  const isUnderWay = mode === 'running' || mode === 'paused'
  const estimate = Number(task?.estimated_minutes) || 0

  return (
    <Card as="section" aria-label="Task" className={styles.card}>
      <header>
        <h2>{isUnderWay && sessionType === 'focus' ? 'Working on' : 'Task'}</h2>
        {task && !isUnderWay && (
          <IconButton
            label="Unlink task"
            title="Focus without a task"
            tooltip={false}
            size="sm"
            icon={X}
            onClick={() => setLinkedTask(null)}
          />
        )}
      </header>
      {task ? (
        <>
          <p className={`clamp ${styles.taskTitle}`}>{task.title}</p>
          {task.description && <p className={`hint clamp ${styles.description}`}>{task.description}</p>}
          <div className={`wrap ${styles.facts}`}>
            {task.category && <Pill>{task.category}</Pill>}
            {estimate > 0 && <Pill>Estimate {formatMinutes(estimate)}</Pill>}
            <Pill>Focused {formatMinutes(focusedMinutes)}</Pill>
          </div>
          {estimate > 0 && (
            <div
              title={`${formatMinutes(focusedMinutes)} of ${formatMinutes(estimate)}`}
              data-over={focusedMinutes > estimate || undefined}
              className={styles.taskBar}
            >
              <ProgressBar
                value={focusedMinutes}
                max={estimate}
                label="Focused of the estimate"
                hue={focusedMinutes > estimate ? 'amber' : undefined}
              />
            </div>
          )}
        </>
      ) : (
        <p className="hint">
          {!isUnderWay
            ? 'Pick a task and the timer starts from its estimate.'
            : sessionType === 'focus'
              ? 'Focusing without a task.'
              : 'Nothing to do but rest.'}
        </p>
      )}
      {/* One button in both cases, so that it gets the focus back after a task was chosen. */}
      {(task ? mode === 'setup' : !isUnderWay) && (
        <Button
          {...(task ? { size: 'sm', variant: 'quiet', className: styles.link } : { icon: ListTodo })}
          onClick={onChoose}
        >
          {task ? 'Change task' : 'Choose a task'}
        </Button>
      )}
    </Card>
  )
}
