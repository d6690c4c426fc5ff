import type { GameId } from '@/garden/shell/gameSnapshots.ts'
import type { SavingsTarget } from '@/garden/shop/savings.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import styles from './PlaceCard.module.css'
import { PlaceGoal } from './PlaceGoal.tsx'

type PlaceCardProps = {
  readonly kind: GameId
  readonly title: string
  /** Of the last visit. */
  readonly picture: string | null
  readonly status: string
  readonly goal: SavingsTarget | undefined
  readonly balance: number
  readonly dot: boolean
  readonly buttonText: string
  readonly onOpen: () => void
}

export function PlaceCard({
  kind,
  title,
  picture,
  status,
  goal,
  balance,
  dot,
  buttonText,
  onOpen,
}: PlaceCardProps) {
  return (
    <Card as="article" padding="none" aria-label={title} className={styles.card}>
      <div className={styles.place}>
        <div className={styles.art}>
          {picture ? (
            <img src={picture} alt={`Your ${kind}, last time you visited`} />
          ) : (
            <img src={`./places/${kind}.jpg`} alt={`A new ${kind}`} />
          )}
          {dot && <span className={styles.dot} role="img" aria-label="Something is waiting here" />}
        </div>
        <div className={`column ${styles.words}`}>
          <div>
            <h3>{title}</h3>
            <p className={`hint ${styles.status}`}>{status}</p>
          </div>
          <PlaceGoal goal={goal} balance={balance} />
          <Button size="lg" className={styles.open} onClick={onOpen}>
            {buttonText}
          </Button>
        </div>
      </div>
    </Card>
  )
}
