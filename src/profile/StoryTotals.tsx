import type { Totals } from '@/history/historyService.ts'
import { minutesText } from '@/history/insights.ts'
import { Section } from '@/ui/controls/Card.tsx'
import styles from './StoryTotals.module.css'

const figures: readonly (readonly [figure: keyof Totals, many: string, one: string])[] = [
  ['daysActive', 'days active', 'day active'],
  ['focusMinutes', 'focused', 'focused'],
  ['tasksDone', 'tasks finished', 'task finished'],
  ['habitCheckins', 'habit check-ins', 'habit check-in'],
  ['stepsDone', 'goal steps done', 'goal step done'],
  ['goalsAchieved', 'goals achieved', 'goal achieved'],
  ['diaryDays', 'days in the Diary', 'day in the Diary'],
]

export const StoryTotals = ({ totals }: { readonly totals: Totals }) => (
  <Section title="Your story so far" description="These totals only ever go up.">
    <dl className={styles.totals}>
      {figures.map(([figure, many, one]) => (
        <div key={figure}>
          <dt className="hint">{totals[figure] === 1 ? one : many}</dt>
          <dd>
            {figure === 'focusMinutes' ? minutesText(totals[figure]) : totals[figure].toLocaleString('en')}
          </dd>
        </div>
      ))}
    </dl>
  </Section>
)
