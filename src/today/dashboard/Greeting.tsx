import { format } from 'date-fns'
import type { DayPhase } from '@/dates/dayPhase.ts'
import { useProfile } from '@/settings/profile.tsx'
import { Moon, Sun, Sunrise } from '@/ui/icons/icons.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { greetingFor } from '../dayCycle.ts'
import styles from './Greeting.module.css'

const phaseIcons = { morning: Sunrise, day: Sun, evening: Moon } as const

export function Greeting({ now, phase }: { readonly now: Date; readonly phase: DayPhase }) {
  const { name, mission } = useProfile().profile
  const [firstName] = name.trim().split(/\s+/)
  const Icon = phaseIcons[phase]
  return (
    <PageHeader
      title={
        <>
          {greetingFor(now)}
          {firstName && `, ${firstName}`} <Icon size={22} className={styles[phase]} />
        </>
      }
      note={format(now, 'EEEE, MMMM d')}
    >
      {mission && <p className={styles.mission}>{mission}</p>}
    </PageHeader>
  )
}
