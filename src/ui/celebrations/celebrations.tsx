import { createContext, useCallback, useContext, useMemo, useRef, useState, type ReactNode } from 'react'
import { playCue, type CueName } from '@/sound/cues.ts'
import { Button } from '../controls/Button.tsx'
import { CelebrationArt } from './CelebrationArt.tsx'
import styles from './celebrations.module.css'
import { Modal } from '../dialogs/Modal.tsx'
import { useArrivalOpen, useTourOpen } from '../dialogs/overlayFlags.ts'
import { useToast } from '../toasts/toasts.tsx'

export {
  isTourOpen,
  setArrivalOpen,
  setTourOpen,
  useArrivalOpen,
  useTourOpen,
} from '../dialogs/overlayFlags.ts'

export type CelebrationKind = 'habits' | 'goals' | 'tasks_category' | 'habit_milestone' | 'goal_achieved'

type Card = { readonly title: string; readonly line: string }
type Celebration = { readonly cue?: CueName; readonly toast?: string; readonly card?: Card }

const celebrations: Readonly<Record<CelebrationKind, (text: string) => Celebration>> = {
  habits: () => ({ cue: 'habitsAllDone' }),
  goals: (title) => ({
    cue: 'goalStep',
    toast: title ? `Step done. One closer to ${title}.` : 'Step done.',
  }),
  tasks_category: (name) => ({ toast: `${name || 'Your list'} is clear.` }),
  habit_milestone: (text) => ({
    cue: 'goalAchieved',
    card: { title: 'Habit milestone', line: text || 'You kept showing up.' },
  }),
  goal_achieved: (title) => ({
    cue: 'goalAchieved',
    card: {
      title: 'Goal achieved',
      line: title ? `You finished "${title}".` : 'You did what you set out to do.',
    },
  }),
}

type Celebrations = {
  readonly triggerCelebration: (kind: CelebrationKind | (string & {}), text?: string) => void
}

const silent: Celebrations = { triggerCelebration: () => {} }
const CelebrationContext = createContext<Celebrations>(silent)

export const useCelebration = (): Celebrations => useContext(CelebrationContext)

export function CelebrationProvider({
  hold = false,
  children,
}: {
  /** Cards wait while this is set: a focus session has just ended and its end view is up. */
  readonly hold?: boolean
  readonly children?: ReactNode
}) {
  const showToast = useToast()?.showToast
  const [card, setCard] = useState<Card | null>(null)
  const arrivalOpen = useArrivalOpen()
  const tourOpen = useTourOpen()
  const goOn = useRef<HTMLButtonElement>(null)

  const triggerCelebration = useCallback<Celebrations['triggerCelebration']>(
    (kind, text = '') => {
      if (!Object.hasOwn(celebrations, kind)) return
      const celebration = celebrations[kind as CelebrationKind](text)
      if (celebration.cue) playCue(celebration.cue)
      if (celebration.toast) showToast?.(celebration.toast, 'success')
      if (celebration.card) setCard(celebration.card)
    },
    [showToast],
  )

  const value = useMemo(() => ({ triggerCelebration }), [triggerCelebration])
  const close = () => setCard(null)
  return (
    <CelebrationContext value={value}>
      {children}
      <Modal
        isOpen={card !== null && !arrivalOpen && !tourOpen && !hold}
        onClose={close}
        size="sm"
        hideHeader
        ariaLabel={card?.title || 'Celebration'}
        initialFocus={goOn}
        comesByItself
        className={styles.box ?? ''}
      >
        <div className={styles.card}>
          <CelebrationArt />
          <h2>{card?.title}</h2>
          <p>{card?.line}</p>
          <Button ref={goOn} variant="primary" size="lg" onClick={close}>
            Keep going
          </Button>
        </div>
      </Modal>
    </CelebrationContext>
  )
}
