import { useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { CalendarDays, Image, Moon, Pencil, Share2, Trash2, Users } from '@/ui/icons/icons.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { Menu } from '@/ui/pickers/index.tsx'
import { GoalCover } from '../covers/GoalCover.tsx'
import type { GoalListRow, GoalStatus } from '../goal.ts'
import { goalHorizonLabel, goalStatusBucket } from '../goalRules.ts'
import { InlineField } from '../InlineField.tsx'
import type { GoalPerson } from '../people/goalPeople.ts'
import { AvatarStack } from '../people/PersonAvatar.tsx'
import { statusItems } from '../statusItems.ts'
import styles from './GoalHero.module.css'

type GoalHeroProps = {
  readonly goal: GoalListRow
  readonly people: readonly GoalPerson[]
  readonly isShared: boolean
  readonly onEdit: () => void
  readonly onCover: () => void
  readonly onWhy: (why: string) => Promise<boolean>
  readonly onSetStatus: (status: GoalStatus) => void
  readonly onDelete: () => void
  /** Missing for who cannot. */
  readonly onStopSharing: (() => void) | undefined
}

export function GoalHero({
  goal,
  people,
  isShared,
  onEdit,
  onCover,
  onWhy,
  onSetStatus,
  onDelete,
  onStopSharing,
}: GoalHeroProps) {
  const bucket = goalStatusBucket(goal)
  const isAchieved = bucket === 'achieved'
  const horizon = goalHorizonLabel(goal, useNow())
  return (
    <div className={styles.hero}>
      <PageHeader title={goal.title}>
        <Button icon={Image} aria-label="Change cover" title="Change cover" onClick={onCover}>
          Cover
        </Button>
        <Button icon={Pencil} onClick={onEdit}>
          Edit
        </Button>
        <Menu
          label="Goal actions"
          items={[
            {
              label: 'Stop sharing',
              icon: Share2,
              hidden: !onStopSharing,
              onClick: () => onStopSharing?.(),
            },
            ...statusItems(bucket, onSetStatus),
            {
              label: 'Delete goal',
              icon: Trash2,
              danger: true,
              hidden: Boolean(goal.shared_id),
              onClick: onDelete,
            },
          ]}
        />
      </PageHeader>
      <div className={styles.cover}>
        <GoalCover goal={goal} />
      </div>
      <div className={styles.words}>
        <span className={`centred ${styles.emblem}`}>
          <EmojiIcon e={isAchieved ? '🏆' : goal.emoji || '🎯'} size={30} />
        </span>
        <div className="grow">
          <div className={`wrap ${styles.chips}`}>
            {goal.category && <Pill>{goal.category}</Pill>}
            {bucket === 'someday' && <Pill icon={Moon}>Someday</Pill>}
            {isShared && <Pill icon={Users}>Shared · {people.length}</Pill>}
          </div>
          <Why why={goal.why ?? ''} onSave={onWhy} />
          <div className={`row ${styles.meta}`}>
            <button
              type="button"
              className={`inline hint pressable ${styles.horizon}`}
              data-tone={horizon.tone}
              title="Change the target date"
              onClick={onEdit}
            >
              <CalendarDays size={15} />
              {horizon.text}
            </button>
            <AvatarStack people={people} size={26} />
          </div>
        </div>
      </div>
    </div>
  )
}

function Why({ why, onSave }: { readonly why: string; readonly onSave: (why: string) => Promise<boolean> }) {
  const [isEditing, setIsEditing] = useState(false)
  if (isEditing)
    return (
      <InlineField
        className={styles.whyField}
        placeholder="Why does this matter to you?"
        aria-label="Why this matters"
        maxLength={200}
        value={why}
        onSave={onSave}
        onClose={() => setIsEditing(false)}
      />
    )
  return (
    <button
      type="button"
      className={`pressable ${styles.why}`}
      data-empty={!why || undefined}
      title="Click to edit"
      onClick={() => setIsEditing(true)}
    >
      {why || '+ Add why this matters to you'}
    </button>
  )
}
