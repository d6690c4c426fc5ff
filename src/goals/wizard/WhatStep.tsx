import type { RefObject } from 'react'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { ColorSwatches } from '@/ui/controls/ColorSwatches.tsx'
import { EmojiChoices } from '@/ui/controls/EmojiChoices.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { User, Users } from '@/ui/icons/icons.tsx'
import { goalColors, goalEmojis } from '../goalRules.ts'
import type { WizardStepProps } from './goalDraft.ts'
import styles from './GoalWizard.module.css'

type WhatStepProps = WizardStepProps & {
  readonly titleRef: RefObject<HTMLInputElement | null>
  readonly areas: readonly string[]
  /** Null when the goal cannot be shared from here. */
  readonly friends: { readonly isOffline: boolean } | null
  readonly onEnter: () => void
}

export function WhatStep({ fields, onChange, titleRef, areas, friends, onEnter }: WhatStepProps) {
  const { title, emoji, color, area, withFriends } = fields
  return (
    <>
      <div>
        <div className={`row ${styles.title}`}>
          <span className={`centred ${styles.emblem}`}>
            <EmojiIcon e={emoji} size={24} />
          </span>
          <input
            ref={titleRef}
            // Also when one comes back to this step.
            autoFocus
            type="text"
            placeholder="What do you want to achieve?"
            aria-label="Goal title"
            autoComplete="off"
            maxLength={120}
            value={title}
            onChange={(event) => onChange({ title: event.target.value })}
            onKeyDown={(event) => {
              // With Ctrl the dialog has taken the key to save.
              if (
                event.defaultPrevented ||
                event.key !== 'Enter' ||
                event.nativeEvent.isComposing ||
                !title.trim()
              )
                return
              event.preventDefault()
              onEnter()
            }}
          />
        </div>
        <p className={`hint ${styles.hint}`}>
          Make it something you'd be proud to finish. "Launch my portfolio site", "Run a 10K".
        </p>
      </div>

      <div className={`wrap ${styles.row}`}>
        <div>
          <p className={styles.label}>Icon</p>
          <EmojiChoices emojis={goalEmojis} value={emoji} onChange={(next) => onChange({ emoji: next })} />
        </div>
        <ColorSwatches colors={goalColors} value={color} onChange={(next) => onChange({ color: next })} />
      </div>

      {friends && (
        <div>
          <p className={styles.label}>Who's in it</p>
          <span title={friends.isOffline ? "You're offline. Sharing needs the network." : undefined}>
            <Segmented
              label="Who's in it"
              value={withFriends}
              options={[
                { value: false, label: 'Just me', icon: User },
                { value: true, label: 'With friends', icon: Users, disabled: friends.isOffline },
              ]}
              onChange={(next) => onChange({ withFriends: next })}
            />
          </span>
          {withFriends && (
            <p className={`hint ${styles.hint}`}>
              After you create it, you pick the friends to invite. Milestones, steps, "why" and the logbook
              are visible to them. Only you see your notes, tasks and uploaded cover.
            </p>
          )}
        </div>
      )}

      <div>
        <p className={styles.label}>
          Area <em>(optional)</em>
        </p>
        <ChipRow label="Area" className={styles.areas}>
          {areas.filter(Boolean).map((name) => (
            <Chip
              key={name}
              selected={name === area}
              onClick={() => onChange({ area: name === area ? '' : name })}
            >
              {name}
            </Chip>
          ))}
          <TextInput
            size="sm"
            aria-label="Area"
            placeholder="Career, Health, Side project…"
            maxLength={40}
            value={area}
            onChange={(next) => onChange({ area: next })}
          />
        </ChipRow>
      </div>
    </>
  )
}
