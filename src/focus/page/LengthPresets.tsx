import { formatMinutes } from '@/dates/dates.ts'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { Hourglass } from '@/ui/icons/icons.tsx'
import { defaultMinutesForTask } from '../dial/dialMath.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import styles from './TimerPanel.module.css'
import { useFocusTask } from './useFocusTask.ts'

const focusPresets = [15, 25, 45, 60, 90]
const breakPresets = [5, 10, 15, 20, 30]

export function LengthPresets() {
  const { sessionType, duration, setDuration } = useTimer()
  const task = useFocusTask()
  const isFocus = sessionType === 'focus'
  return (
    <ChipRow label="Quick durations" className={styles.presets}>
      {(isFocus ? focusPresets : breakPresets).map((minutes) => (
        <Chip key={minutes} selected={minutes === duration} onClick={() => setDuration(minutes)}>
          {minutes < 60 ? `${minutes}m` : formatMinutes(minutes)}
        </Chip>
      ))}
      {isFocus && Number(task?.estimated_minutes) > 0 && (
        <Chip
          icon={Hourglass}
          title="Use the task's estimate"
          onClick={() => setDuration(defaultMinutesForTask(task, duration))}
        >
          Estimate
        </Chip>
      )}
    </ChipRow>
  )
}
