import { format } from 'date-fns'
import { countLabel, dayOfKey } from '@/dates/dates.ts'
import { ProfileAvatar } from '@/settings/ProfileAvatar.tsx'
import type { Profile } from '@/settings/profile.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Pencil, SlidersHorizontal } from '@/ui/icons/icons.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import styles from './ProfileHero.module.css'

type ProfileHeroProps = {
  readonly profile: Profile
  /** Who the person is becoming, in their own words. */
  readonly chips: readonly string[]
  /** A day key. */
  readonly since: string | null
  readonly daysActive: number
  readonly onEdit: () => void
  readonly onSettings: () => void
}

function aboutText({ name, bio }: Profile): string {
  if (bio.trim()) return bio
  return name.trim() ? 'Add a line about you.' : 'A name and one line about you make this page yours.'
}

export function ProfileHero({ profile, chips, since, daysActive, onEdit, onSettings }: ProfileHeroProps) {
  const firstDay = since ? dayOfKey(since) : null
  return (
    <div className={styles.hero}>
      <PageHeader title={profile.name.trim() || 'Tell Pellmora who you are'}>
        <Button variant="primary" icon={Pencil} onClick={onEdit}>
          Edit profile
        </Button>
        <Button icon={SlidersHorizontal} onClick={onSettings}>
          Settings
        </Button>
      </PageHeader>
      <ProfileAvatar profile={profile} size={128} figureSize={128 * 0.4} />
      <div>
        <p className={styles.about} data-empty={profile.bio.trim() ? undefined : ''}>
          {aboutText(profile)}
        </p>
        {chips.length > 0 && (
          <div className={`wrap ${styles.becoming}`}>
            <span>I&apos;m becoming someone who</span>
            <ul className="wrap">
              {chips.map((chip) => (
                <li key={chip}>{chip}</li>
              ))}
            </ul>
          </div>
        )}
        {firstDay && (
          <p className={styles.since}>
            With you since {format(firstDay, 'd MMMM yyyy')}
            {daysActive > 0 && `, active on ${countLabel(daysActive, 'day')}`}.
          </p>
        )}
      </div>
    </div>
  )
}
