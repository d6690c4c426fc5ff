import { format } from 'date-fns'
import { useEffect, useRef, useState } from 'react'
import { formatDuration, formatTimeRange } from '@/dates/dates.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Check } from '@/ui/icons/icons.tsx'
import { SavingDialog } from '@/ui/dialogs/SavingDialog.tsx'
import type { BigRock, RockPlacement } from './planLists.ts'
import styles from './WeekPlanner.module.css'

type LookBack = {
  readonly tasksDone: number
  readonly focusMinutes: number
  readonly stepsDone: number
}

/** What the planner opens with. */
export type WeekToPlan = {
  /** On the last day of a week the next one is planned. */
  readonly isComingWeek: boolean
  readonly lookBack: LookBack
  readonly candidates: readonly BigRock[]
}

export type WeekPlannerProps = WeekToPlan & {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly placeAll: (rocks: readonly BigRock[]) => readonly RockPlacement[]
  /** Rejects when nothing or not all could be written; a toast has told it. */
  readonly onApply: (placements: readonly RockPlacement[]) => Promise<void>
}

const maxRocks = 3
const steps = ['Look back', 'Big rocks', 'Place them'] as const
type Step = 1 | 2 | 3

export function WeekPlannerWizard({ isOpen, ...props }: WeekPlannerProps) {
  return isOpen ? <OpenPlanner {...props} /> : null
}

function OpenPlanner(props: Omit<WeekPlannerProps, 'isOpen'>) {
  const { onClose, isComingWeek, lookBack, candidates, placeAll, onApply } = props
  const [step, setStep] = useState<Step>(1)
  const [picked, setPicked] = useState<readonly BigRock[]>([])
  const [placements, setPlacements] = useState<readonly RockPlacement[]>([])
  const panel = useRef<HTMLDivElement>(null)
  const button = useRef<HTMLButtonElement>(null)
  const placed = placements.filter(({ slot }) => slot)

  useEffect(() => {
    if (step > 1) panel.current?.focus({ preventScroll: true })
  }, [step])

  const toggle = (rock: BigRock) =>
    setPicked((rocks) => {
      if (rocks.some(({ key }) => key === rock.key)) return rocks.filter(({ key }) => key !== rock.key)
      return rocks.length < maxRocks ? [...rocks, rock] : rocks
    })

  const findTimes = () => {
    setPlacements(placeAll(picked))
    setStep(3)
  }
  const next = {
    1: { label: 'Next', onNext: () => setStep(2) },
    2: { label: 'Find times', disabled: picked.length === 0, onNext: findTimes },
    3: undefined,
  }[step]

  return (
    <SavingDialog
      isOpen
      onClose={onClose}
      holds={picked.map(({ key }) => key)}
      title="Plan your week"
      maxWidth={560}
      className={styles.dialog}
      initialFocus={button}
      buttonRef={button}
      cancelLabel={null}
      aside={
        step > 1 && (
          <Button variant="quiet" className={styles.back} onClick={() => setStep(step === 3 ? 2 : 1)}>
            Back
          </Button>
        )
      }
      next={next}
      saveLabel="Put them on my calendar"
      canSave={step === 3 && placed.length > 0}
      onSave={() => onApply(placed)}
    >
      <ol className={styles.steps}>
        {steps.map((name, index) => (
          <li
            key={name}
            className="row hint"
            aria-current={index + 1 === step ? 'step' : undefined}
            data-done={index + 1 < step || undefined}
          >
            <span className={`centred ${styles.number}`}>{index + 1}</span>
            {name}
          </li>
        ))}
      </ol>
      <div
        ref={panel}
        key={step}
        className={`column ${styles.panel}`}
        tabIndex={-1}
        aria-label={steps[step - 1]}
        role="group"
      >
        {step === 1 && <LastWeek isComingWeek={isComingWeek} {...lookBack} />}
        {step === 2 && (
          <Rocks isComingWeek={isComingWeek} candidates={candidates} picked={picked} onToggle={toggle} />
        )}
        {step === 3 && <Places placements={placements} />}
      </div>
    </SavingDialog>
  )
}

function LastWeek({
  isComingWeek,
  tasksDone,
  focusMinutes,
  stepsDone,
}: LookBack & Pick<WeekToPlan, 'isComingWeek'>) {
  const figures = [
    [tasksDone, tasksDone === 1 ? 'task done' : 'tasks done'],
    [formatDuration(focusMinutes || 0), 'focused'],
    [stepsDone, stepsDone === 1 ? 'goal step' : 'goal steps'],
  ] as const
  return (
    <div className={`column ${styles.lookBack}`}>
      <p className={`name ${styles.lead}`}>{isComingWeek ? 'This week' : 'Last week'}, you:</p>
      <ul className={styles.figures}>
        {figures.map(([figure, caption]) => (
          <li key={caption} className="hint">
            <strong className="name">{figure}</strong>
            {caption}
          </li>
        ))}
      </ul>
      <p className={`hint ${styles.hint}`}>
        {tasksDone + stepsDone === 0
          ? `A quiet week. That happens. ${isComingWeek ? 'The next one' : 'This one'} is a fresh start.`
          : `That counts. Now give ${isComingWeek ? 'next' : 'this'} week's important things a time before the small stuff fills it.`}
      </p>
    </div>
  )
}

function Rocks({
  isComingWeek,
  candidates,
  picked,
  onToggle,
}: {
  readonly isComingWeek: boolean
  readonly candidates: readonly BigRock[]
  readonly picked: readonly BigRock[]
  readonly onToggle: (rock: BigRock) => void
}) {
  return (
    <>
      <p className={`name ${styles.lead}`}>
        What are the <b>up to 3</b> things that would make {isComingWeek ? 'next' : 'this'} week a good one?
      </p>
      {candidates.length === 0 ? (
        <p className={`hint ${styles.hint}`}>
          No open goal steps or tasks to plan. Add some in Goals or Tasks, then come back.
        </p>
      ) : (
        <ul className={`column ${styles.rocks}`}>
          {candidates.map((rock) => {
            const isPicked = picked.some(({ key }) => key === rock.key)
            return (
              <li key={rock.key}>
                <button
                  type="button"
                  className={`row pressable ${styles.rock}`}
                  data-hue={rock.color || 'blue'}
                  aria-pressed={isPicked}
                  disabled={!isPicked && picked.length >= maxRocks}
                  onClick={() => onToggle(rock)}
                >
                  <span className={`centred ${styles.check}`}>
                    {isPicked && <Check size={13} strokeWidth={2.5} />}
                  </span>
                  <span className={styles.words}>
                    <b className="name truncate">
                      <EmojiIcon e={rock.emoji} /> {rock.title}
                    </b>
                    <small className="caption truncate">
                      {rock.meta}
                      {rock.minutes > 0 && ` · ${formatDuration(rock.minutes)}`}
                    </small>
                  </span>
                </button>
              </li>
            )
          })}
        </ul>
      )}
      <p className={`hint ${styles.hint}`} aria-live="polite">
        {picked.length}/{maxRocks} picked. Fewer is fine.
      </p>
    </>
  )
}

function Places({ placements }: { readonly placements: readonly RockPlacement[] }) {
  return (
    <>
      <p className={`name ${styles.lead}`}>Here's where they fit in your free time:</p>
      <ul className={`column ${styles.places}`}>
        {placements.map(({ rock, slot }) => (
          <li key={rock.key} data-hue={rock.color || 'blue'} data-unplaced={!slot || undefined}>
            <b className="name truncate">
              <EmojiIcon e={rock.emoji} /> {rock.title}
            </b>
            <span>
              {slot
                ? `${format(slot.start, 'EEEE, MMM d')} · ${formatTimeRange(slot.start, slot.end)}`
                : 'No free slot in the next two weeks. Plan it by hand.'}
            </span>
          </li>
        ))}
      </ul>
      <p className={`hint ${styles.hint}`}>You can drag any of them somewhere else afterwards.</p>
    </>
  )
}
