import type { Totals } from '@/history/historyService.ts'
import { minutesText } from '@/history/insights.ts'
import { Section } from '@/ui/controls/Card.tsx'
import styles from './StoryTotals.module.css'

const figures: readonly (readonly [label: string, value: (totals: Totals) => string])[] = [
  ['days active', ({ daysActive }) => daysActive.toLocaleString('en')],
  ['focused', ({ focusMinutes }) => minutesText(focusMinutes)],
  ['tasks finished', ({ tasksDone }) => tasksDone.toLocaleString('en')],
  ['habit check-ins', ({ habitCheckins }) => habitCheckins.toLocaleString('en')],
  ['goal steps done', ({ stepsDone }) => stepsDone.toLocaleString('en')],
  ['goals achieved', ({ goalsAchieved }) => goalsAchieved.toLocaleString('en')],
  ['days in the Diary', ({ diaryDays }) => diaryDays.toLocaleString('en')],
]

export const StoryTotals = ({ totals }: { readonly totals: Totals }) => (
  <Section title="Your story so far" description="These totals only ever go up.">
    <dl className={styles.totals}>
      {figures.map(([label, value]) => (
        <div key={label}>
          <dt className="hint">{label}</dt>
          <dd>{value(totals)}</dd>
        </div>
      ))}
    </dl>
  </Section>
)
