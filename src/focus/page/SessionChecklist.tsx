import { useRef } from 'react'
import { formatMinutes } from '@/dates/dates.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Target } from '@/ui/icons/icons.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { sessionChecklists } from '../sessionChecklists.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import styles from './SessionChecklist.module.css'
import { useFocusTask } from './useFocusTask.ts'

type SessionChecklistProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly onStart: () => void
}

export function SessionChecklist({ isOpen, onClose, onStart }: SessionChecklistProps) {
  const { sessionType, duration } = useTimer()
  const task = useFocusTask()
  const start = useRef<HTMLButtonElement>(null)
  const list = sessionChecklists[sessionType]
  return (
    <Modal
      isOpen={isOpen}
      onClose={onClose}
      title={list.title}
      maxWidth={460}
      initialFocus={start}
      footer={
        <>
          <span className={styles.length}>{formatMinutes(duration)}</span>
          <Button ref={start} variant="primary" onClick={onStart}>
            {list.start}
          </Button>
        </>
      }
    >
      {task && sessionType === 'focus' && (
        <p className={`row name ${styles.task}`}>
          <Target size={15} aria-hidden />
          <span title={task.title}>{task.title}</span>
        </p>
      )}
      <p className={styles.intro}>{list.intro}</p>
      <ul className={styles.checklist}>
        {list.items.map(({ emoji, lead, rest }) => (
          <li key={lead}>
            <EmojiIcon e={emoji} size={18} aria-hidden />
            <span>
              <strong>{lead}</strong> {rest}
            </span>
          </li>
        ))}
      </ul>
    </Modal>
  )
}
