import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router-dom'
import { quotedTitle } from '@/dates/dates.ts'
import { focusStartRequest } from '@/tasks/item/focusStart.ts'
import { todayFocusCounts } from '@/tasks/taskStats.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { comesByItself } from '@/ui/dialogs/secondPress.ts'
import { X } from '@/ui/icons/icons.tsx'
import styles from './WelcomeBackChip.module.css'

const shownForMs = 14_000

/** Leads back to the day's next task, and goes by itself. */
export function WelcomeBackChip({ onClose }: { readonly onClose: () => void }) {
  const navigate = useNavigate()
  const next = useTasks(({ tasks, completions }) => todayFocusCounts({ tasks, completions }).open[0])
  const close = useEffectEvent(onClose)
  useEffect(() => {
    const timer = setTimeout(() => close(), shownForMs)
    return () => clearTimeout(timer)
  }, [])

  const goOn = () => {
    onClose()
    if (next) void navigate('/focus', { state: focusStartRequest(next) })
    else void navigate('/')
  }
  return (
    <div ref={comesByItself} role="status" data-keep-clear className={`row name ${styles.chip}`}>
      <span>Welcome back</span>
      <Button size="sm" variant="soft" onClick={goOn}>
        {next ? `Back to ${quotedTitle(next.title)}` : 'Open Today'}
      </Button>
      <IconButton size="sm" label="Dismiss" icon={X} tooltip={false} onClick={onClose} />
    </div>
  )
}
