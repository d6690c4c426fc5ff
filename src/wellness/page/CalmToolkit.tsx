import { Section } from '@/ui/controls/Card.tsx'
import { Check } from '@/ui/icons/icons.tsx'
import { PracticeCover } from '../practices/practiceArt.tsx'
import { calmPractices, wellnessPractices, type Practice } from '../practices/practices.ts'
import type { WellnessToday } from '../wellnessService.ts'
import styles from './CalmToolkit.module.css'

export function CalmToolkit({
  doneToday,
  onStart,
}: {
  readonly doneToday: WellnessToday['by']
  readonly onStart: (practice: Practice) => void
}) {
  return (
    <Section title="Calm toolkit">
      <ul className={styles.tiles}>
        {calmPractices.map((id) => {
          const practice = wellnessPractices[id]
          const times = doneToday[id] ?? 0
          return (
            <li key={id}>
              <button
                type="button"
                className={styles.tile}
                data-hue={practice.color}
                onClick={() => onStart(practice)}
              >
                <span className={styles.cover}>
                  <PracticeCover id={id} />
                  {times > 0 && (
                    <span className={`row name ${styles.done}`}>
                      <Check size={12} strokeWidth={2.5} />
                      {times === 1 ? 'Done' : `${times}×`}
                    </span>
                  )}
                </span>
                <strong>{practice.title}</strong>
                <span className="caption">
                  {practice.group} · {practice.minutes} min
                </span>
              </button>
            </li>
          )
        })}
      </ul>
    </Section>
  )
}
