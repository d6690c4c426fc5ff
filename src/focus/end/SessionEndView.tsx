import { MiniSessionEnd, type MiniSessionEndProps } from './MiniSessionEnd.tsx'
import styles from './SessionEnd.module.css'
import { SessionEndBody } from './SessionEndBody.tsx'
import { SessionEndOverlay } from './SessionEndOverlay.tsx'
import { useTimer } from '@/timer/timerStore.tsx'
import '../session.css'

export type SessionEndViewProps =
  | { readonly variant?: 'inline' }
  | { readonly variant: 'overlay'; readonly onFold: () => void }
  | ({ readonly variant: 'mini' } & MiniSessionEndProps)

/** The end of a session: a card on the timer page, an overlay elsewhere, a small card in the mini window. */
export function SessionEndView(props: SessionEndViewProps) {
  if (props.variant === 'mini') return <MiniSessionEnd {...props} />
  if (props.variant === 'overlay') return <SessionEndOverlay onFold={props.onFold} />
  return <SessionEndCard />
}

function SessionEndCard() {
  const { lastSession, sessionType } = useTimer()
  return (
    <section
      className={styles.card}
      aria-label="Session complete"
      data-session={lastSession?.type ?? sessionType}
    >
      <SessionEndBody />
    </section>
  )
}
