import { useState, type ReactNode } from 'react'
import { useNavigate } from 'react-router-dom'
import { useTimer } from '@/timer/timerStore.tsx'
import { CoinMark } from '@/rewards/emblems/CoinMark.tsx'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import type { IconSlot } from '@/ui/icons/iconSlot.tsx'
import { Timer } from '@/ui/icons/icons.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { WayBack } from '@/ui/page/topBar.tsx'
import { CoachMarks } from './CoachMarks.tsx'
import { cameraCoachSteps, wasCoached, type CoachStep } from './coachSteps.ts'
import styles from './GameShell.module.css'

export type GameTab<T extends string> = {
  readonly id: T
  readonly label: string
  readonly icon?: IconSlot
  /** A count beside the label; 0 shows none. */
  readonly badge?: number
}

type GameShellProps<T extends string> = {
  readonly title: string
  /** One line under the title. */
  readonly status: ReactNode
  /** Said over the stage while a focus session runs. */
  readonly pausedTitle: string
  /** Said in place of the game while rewards are off. */
  readonly offText: string
  /** The scene, which fills the stage. */
  readonly stage: ReactNode
  readonly toolbar?: ReactNode
  /** A passing note at the top of the stage. */
  readonly note?: ReactNode
  readonly tabs: readonly GameTab<T>[]
  readonly tab: T
  readonly onTab: (tab: T) => void
  readonly side: ReactNode
  /** The game's own hints, before the one about the camera. */
  readonly coachId?: string
  readonly coach?: readonly CoachStep[]
}

/** The page round a game: the way back, the coins, the stage and what stands beside it. */
export function GameShell<T extends string>(props: GameShellProps<T>) {
  const enabled = useRewards().enabled
  const navigate = useNavigate()
  if (enabled) return <Game {...props} />
  return (
    <Card className={styles.off} padding="lg">
      <h1>Momentum is turned off</h1>
      <p>{props.offText}</p>
      <Button variant="primary" onClick={() => void navigate('/settings')}>
        Open Settings
      </Button>
    </Card>
  )
}

function Game<T extends string>(props: GameShellProps<T>) {
  const { title, status, pausedTitle, toolbar, tabs, tab, onTab, side } = props
  const navigate = useNavigate()
  const balance = useRewards().balance
  const isFocusing = useTimer((timer) => timer.isActive)
  return (
    <div className={`column ${styles.page}`}>
      <WayBack onClick={() => void navigate('/momentum')}>Momentum</WayBack>
      <PageHeader title={title} note={status}>
        <span className={`inline ${styles.wallet}`} title="Coins to spend">
          <CoinMark size={20} />
          {balance}
        </span>
      </PageHeader>
      <div className={styles.game}>
        <section aria-label={title} className={styles.stage}>
          {isFocusing ? <PausedCover title={pausedTitle} /> : <Stage {...props} />}
          {!isFocusing && toolbar && <div className={styles.toolbar}>{toolbar}</div>}
        </section>
        <aside className={`column ${styles.side}`}>
          <Segmented
            tabs
            fullWidth
            label={title}
            value={tab}
            onChange={onTab}
            className={styles.tabs}
            options={tabs.map(({ id, label, icon, badge }) => ({
              value: id,
              label,
              title: label,
              ...(icon && { icon }),
              ...(badge && { count: badge }),
            }))}
          />
          {/* With every button in it off, the keys still have to scroll it. */}
          <div className={styles.panel} tabIndex={0}>
            {side}
          </div>
        </aside>
      </div>
    </div>
  )
}

/** While a session runs the scene is gone, so that nothing draws and nothing tempts. */
function PausedCover({ title }: { readonly title: string }) {
  const navigate = useNavigate()
  return (
    <div className={styles.paused}>
      <Timer size={28} />
      <strong>{title}</strong>
      <p>It'll be right here when the session ends.</p>
      <Button onClick={() => void navigate('/focus')}>Back to focus</Button>
    </div>
  )
}

function Stage<T extends string>({ title, stage, note, coachId, coach = [] }: GameShellProps<T>) {
  const [isCoached, setIsCoached] = useState(() => !coachId || coach.length === 0 || wasCoached(coachId))
  return (
    <>
      {stage}
      {note && <div className={styles.note}>{note}</div>}
      <div className={styles.coach}>
        {coachId && <CoachMarks id={coachId} steps={coach} onFinish={() => setIsCoached(true)} />}
        {isCoached && <CoachMarks id={`camera:${title}`} steps={cameraCoachSteps} />}
      </div>
    </>
  )
}
