import { useGrove } from '@/friends/groveStore.tsx'
import type { Badge } from '@/rewards/badges/badges.ts'
import { Section } from '@/ui/controls/Card.tsx'
import { Lock } from '@/ui/icons/icons.tsx'
import { BadgeShelf } from './BadgeShelf.tsx'
import { ProfileGroveBlock } from './ProfileGroveBlock.tsx'
import styles from './WithFriendsSection.module.css'

type WithFriendsSectionProps = {
  readonly shelf: readonly Badge[]
  readonly onOpenMomentum?: (() => void) | undefined
}

export function WithFriendsSection({ shelf, onOpenMomentum }: WithFriendsSectionProps) {
  const { available, enabled } = useGrove()
  if (!available || !enabled) return <BadgeShelf shelf={shelf} onOpenMomentum={onOpenMomentum} />
  return (
    <Section title="With friends" description="Optional. Needs a free account.">
      <div className={styles.beside}>
        <ProfileGroveBlock />
        <BadgeShelf shelf={shelf} onOpenMomentum={onOpenMomentum} friendsNote />
      </div>
      <p className="row hint">
        <Lock size={14} />
        Only people you let grow with you see your Grove card. Your diary, notes and tasks are never shared.
      </p>
    </Section>
  )
}
