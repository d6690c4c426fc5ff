import { useRef, useState, type SyntheticEvent } from 'react'
import { useGrove } from '@/friends/groveStore.tsx'
import type { Profile } from '@/settings/profile.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { TextArea, TextInput } from '@/ui/controls/TextInput.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useCloseWithCare } from '@/ui/dialogs/useCloseWithCare.ts'
import { Plus } from '@/ui/icons/icons.tsx'
import { whenLeft } from '@/ui/page/whenLeft.ts'
import styles from './EditProfileSheet.module.css'
import { PictureChoice } from './PictureChoice.tsx'

const most = { name: 40, bio: 140, mission: 160, values: 3, value: 24 } as const

type EditProfileSheetProps = {
  readonly profile: Profile
  readonly onChange: (fields: Partial<Profile>) => void
  readonly onSave: () => void
  readonly onCancel: () => void
}

function ValuesField({
  values,
  typed,
  onChange,
  onType,
}: {
  readonly values: readonly string[]
  /** Not added yet. */
  readonly typed: string
  readonly onChange: (values: readonly string[]) => void
  readonly onType: (text: string) => void
}) {
  const add = () => {
    const value = typed.trim()
    if (value && !values.includes(value) && values.length < most.values) onChange([...values, value])
    onType('')
  }
  return (
    <>
      {values.length > 0 && (
        <ChipRow label="Your values">
          {values.map((value) => (
            <Chip
              key={value}
              onRemove={() => onChange(values.filter((one) => one !== value))}
              removeLabel={`Remove ${value}`}
            >
              {value}
            </Chip>
          ))}
        </ChipRow>
      )}
      {values.length < most.values && (
        <div className={styles.add}>
          <TextInput
            value={typed}
            onChange={onType}
            maxLength={most.value}
            placeholder="Curiosity, Kindness, Craft…"
            onBlur={whenLeft(add)}
            onKeyDown={(event) => {
              if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
              event.preventDefault()
              add()
            }}
          />
          <Button icon={Plus} onClick={add} aria-label="Add value" />
        </div>
      )}
    </>
  )
}

/** Stands beside the page, which shows every change as it is made. */
export function EditProfileSheet({ profile, onChange: change, onSave, onCancel }: EditProfileSheetProps) {
  const { me } = useGrove()
  const name = useRef<HTMLInputElement>(null)
  const [typedValue, setTypedValue] = useState('')
  const close = useCloseWithCare(onCancel, [profile, typedValue])
  const submit = (event: SyntheticEvent) => {
    event.preventDefault()
    onSave()
  }
  return (
    <Modal
      isOpen
      onClose={close}
      title="Edit profile"
      closeLabel="Close without saving"
      className={styles.sheet!}
      initialFocus={name}
      footer={
        <>
          <Button onClick={close}>Cancel</Button>
          <Button variant="primary" type="submit" form="edit-profile">
            Save profile
          </Button>
        </>
      }
    >
      <form id="edit-profile" className={styles.form} onSubmit={submit}>
        <PictureChoice profile={profile} onChange={change} />
        <Field
          label="Name"
          hint={me && `Friends see you as ${me.displayName}. A new name goes to them, too.`}
        >
          <TextInput
            ref={name}
            value={profile.name}
            onChange={(text) => change({ name: text })}
            maxLength={most.name}
            placeholder="What should Pellmora call you?"
          />
        </Field>
        <Field
          label={
            <>
              About you <em>({profile.bio.length}/140)</em>
            </>
          }
          hint={'Shown on your profile and on the "Who am I?" card when the app opens.'}
        >
          <TextArea
            value={profile.bio}
            onChange={(bio) => change({ bio })}
            rows={2}
            maxLength={most.bio}
            placeholder="A line that sounds like you"
          />
        </Field>
        <Field label="Your why" optional>
          <TextArea
            value={profile.mission}
            onChange={(mission) => change({ mission })}
            rows={2}
            maxLength={most.mission}
            placeholder="Why do you do all this?"
          />
        </Field>
        <Field
          label={
            <>
              Your values <em>(up to {most.values})</em>
            </>
          }
        >
          <ValuesField
            values={profile.values}
            typed={typedValue}
            onChange={(values) => change({ values })}
            onType={setTypedValue}
          />
        </Field>
      </form>
    </Modal>
  )
}
