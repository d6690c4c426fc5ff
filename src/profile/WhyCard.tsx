import type { Profile } from '@/settings/profile.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Section } from '@/ui/controls/Card.tsx'
import styles from './WhyCard.module.css'

type WhyCardProps = { readonly profile: Profile; readonly onEdit: () => void }

export const WhyCard = ({ profile: { mission, values }, onEdit }: WhyCardProps) => (
  <Section title="Your why">
    {mission.trim() || values.length > 0 ? (
      <>
        {mission.trim() && <blockquote className={styles.mission}>{mission}</blockquote>}
        {values.length > 0 && (
          <ul className={`wrap ${styles.values}`}>
            {values.map((value) => (
              <li key={value}>{value}</li>
            ))}
          </ul>
        )}
      </>
    ) : (
      <div className={styles.empty}>
        <p>
          One sentence on why you do all this, and up to three values. On hard days, this is what you come
          back to.
        </p>
        <Button onClick={onEdit}>Write your why</Button>
      </div>
    )}
  </Section>
)
