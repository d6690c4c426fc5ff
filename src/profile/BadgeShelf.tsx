import { BadgeEmblem } from '@/rewards/emblems/BadgeEmblem.tsx'
import { badgeCatalogue, type Badge } from '@/rewards/badges/badges.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { Lock, Trophy } from '@/ui/icons/icons.tsx'
import styles from './BadgeShelf.module.css'

const places = 5

type BadgeShelfProps = {
  readonly shelf: readonly Badge[]
  /** Absent while rewards are switched off. */
  readonly onOpenMomentum?: (() => void) | undefined
  /** Whether friends may see it. */
  readonly friendsNote?: boolean
}

export const BadgeShelf = ({ shelf, onOpenMomentum, friendsNote = false }: BadgeShelfProps) => (
  <Card className={`column ${styles.shelf}`}>
    <h3 className="row">
      <Trophy size={18} />
      Achievements
      {shelf.length > 0 && (
        <span className={styles.count}>
          {shelf.length} of {badgeCatalogue.length}
        </span>
      )}
    </h3>
    <ul className={styles.slots}>
      {Array.from({ length: places }, (_, place) => {
        const badge = shelf[place]
        return (
          <li key={place} className="centred" title={badge?.name} data-empty={badge ? undefined : ''}>
            {badge ? <BadgeEmblem id={badge.id} size={15} /> : <Lock size={15} />}
          </li>
        )
      })}
    </ul>
    <p>
      Your collectible cards from Momentum.
      {friendsNote && ' Friends you let grow with you can see this shelf, except what tells of your diary.'}
    </p>
    {onOpenMomentum && <Button onClick={onOpenMomentum}>Open your collection</Button>}
  </Card>
)
