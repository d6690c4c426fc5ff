import { Pill } from '@/ui/controls/Pill.tsx'
import { Sparkles, Users } from '@/ui/icons/icons.tsx'
import styles from './SoonTeaser.module.css'

const coming = [
  { icon: Sparkles, name: 'Plan my day with AI', text: 'Suggests your three and when to do them.' },
  { icon: Users, name: 'Team activity', text: 'What friends finished on shared goals.' },
] as const

export const SoonTeaser = () => (
  <ul className={`hint ${styles.teaser}`}>
    {coming.map(({ icon: Icon, name, text }) => (
      <li key={name} className="row">
        <Icon size={16} />
        <p>
          <b>{name}</b> {text}
        </p>
        <Pill>Soon</Pill>
      </li>
    ))}
  </ul>
)
