import { useNavigate } from 'react-router-dom'
import { useStored } from '@/store/storedValue.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Play } from '@/ui/icons/icons.tsx'
import { afterPaint } from '@/ui/page/afterPaint.tsx'
import { checkinOf, checkinValue } from '@/wellness/checkinValue.ts'
import {
  energyLevels,
  stressLevels,
  suggestPractice,
  type Energy,
  type Stress,
} from '@/wellness/page/checkIn.ts'
import { Question } from '@/wellness/page/CheckInCard.tsx'
import { wellnessPractices } from '@/wellness/practices/practices.ts'
import styles from './WellnessCheckinCard.module.css'

/** The library's texts and pictures are large, and no part of the first look at the day. */
const TodaysRead = afterPaint(() => import('./TodaysRead.tsx').then((m) => m.TodaysRead))

/** Asks how the user is and answers with one small thing that helps; the wellness page shares the answers. */
export function WellnessCheckinCard({ now, today }: { readonly now: Date; readonly today: string }) {
  const [stored, setCheckin] = useStored(checkinValue)
  const { energy, stress } = checkinOf(stored, today)
  const choose = (answer: { readonly energy?: Energy | null; readonly stress?: Stress | null }) =>
    setCheckin((current) => ({ ...checkinOf(current, today), ...answer }))
  return (
    <>
      {energy && stress ? (
        <Practice energy={energy} stress={stress} onAskAgain={() => choose({ energy: null, stress: null })} />
      ) : (
        <div className={styles.questions}>
          <p>How are you right now?</p>
          <Question
            label="Energy"
            levels={energyLevels}
            value={energy}
            onChoose={(level) => choose({ energy: level })}
          />
          <Question
            label="Stress"
            levels={stressLevels}
            value={stress}
            onChoose={(level) => choose({ stress: level })}
          />
        </div>
      )}
      <div className={styles.readPlace}>
        <TodaysRead now={now} />
      </div>
    </>
  )
}

function Practice({
  energy,
  stress,
  onAskAgain,
}: {
  readonly energy: Energy
  readonly stress: Stress
  readonly onAskAgain: () => void
}) {
  const navigate = useNavigate()
  const { id, why } = suggestPractice(energy, stress)
  const { emoji, minutes, title, color } = wellnessPractices[id]
  return (
    <div className={styles.practice} data-hue={color}>
      <span className={`centred ${styles.picture}`}>
        <EmojiIcon e={emoji} size={22} />
      </span>
      <div>
        <p className={styles.kicker}>Try this, {minutes} min</p>
        <h3>{title}</h3>
        <p>{why}</p>
        <div className={styles.buttons}>
          <Button
            size="sm"
            variant="soft"
            icon={Play}
            onClick={() => void navigate(`/wellness?practice=${id}`)}
          >
            Start
          </Button>
          <Button size="sm" variant="quiet" onClick={onAskAgain}>
            Check in again
          </Button>
        </div>
      </div>
    </div>
  )
}
