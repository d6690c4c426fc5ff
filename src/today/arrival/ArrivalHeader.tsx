import { truncateText } from '@/dates/dates.ts'
import { useProfile } from '@/settings/profile.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { Moon, Sun, Sunrise } from '@/ui/icons/icons.tsx'
import type { DayPhase } from '@/dates/dayPhase.ts'
import styles from './ArrivalScreen.module.css'

const greetings = {
  morning: { icon: Sunrise, words: 'Good morning' },
  day: { icon: Sun, words: 'Hello again' },
  evening: { icon: Moon, words: 'Good evening' },
} as const

/** About four lines. */
const identityLength = 150

function IdentityLine({ onWrite }: { readonly onWrite: () => void }) {
  const { bio, mission } = useProfile().profile
  const line = bio.trim() || mission.trim()
  if (line) return <p className={styles.identity}>“{truncateText(line, identityLength)}”</p>
  return (
    <button type="button" className={`hint ${styles.writeLine}`} onClick={onWrite}>
      Write a line about who you&apos;re becoming
    </button>
  )
}

export function ArrivalHeader({
  phase,
  onProfile,
}: {
  readonly phase: DayPhase
  readonly onProfile: () => void
}) {
  const { identity } = useSettings().settings.startup
  const { icon: Icon, words } = greetings[phase]
  return (
    <header className={styles.header}>
      <p className={`inline ${styles.greeting}`}>
        <Icon size={18} />
        {words}
      </p>
      {identity && <IdentityLine onWrite={onProfile} />}
    </header>
  )
}
