import { Section } from '@/ui/controls/Card.tsx'
import { CalendarDays, Clock, Heart, Repeat } from '@/ui/icons/icons.tsx'
import type { Insight } from './insightTexts.ts'
import styles from './InsightsList.module.css'

const icons = { focus: Clock, habit: Repeat, weekday: CalendarDays, mood: Heart } as const

export const InsightsList = ({ insights }: { readonly insights: readonly Insight[] }) => (
  <Section title="What works for you">
    {insights.length === 0 ? (
      <p className={styles.empty}>
        Use Pellmora for a couple of weeks and patterns show up here: when you focus best, which habit is
        steadiest, and what your better days have in common.
      </p>
    ) : (
      <ul className={styles.insights}>
        {insights.map(({ kind, text }) => {
          const Icon = icons[kind]
          return (
            <li key={kind}>
              <Icon size={18} />
              <span dir="ltr">{text}</span>
            </li>
          )
        })}
      </ul>
    )}
  </Section>
)
