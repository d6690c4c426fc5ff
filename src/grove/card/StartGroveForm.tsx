import { useState } from 'react'
import { NAME_LENGTH } from '@bridge/groveRules.ts'
import { groveAvatarFor } from '@/friends/groveAvatar.ts'
import { GroveFace } from '@/friends/GroveFace.tsx'
import type { Profile } from '@/settings/profile.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { whatFriendsSee } from '../snapshotFields.ts'
import styles from './card.module.css'

type StartGroveFormProps = {
  readonly profile: Pick<Profile, 'name' | 'photo'>
  readonly busy: boolean
  readonly error: string
  readonly onStart: (name: string, avatar: string | null) => void
}

/** Makes the card that friends see. */
export function StartGroveForm({ profile, busy, error, onStart }: StartGroveFormProps) {
  const profileName = profile.name.trim()
  const [name, setName] = useState(profileName)
  const [known, setKnown] = useState(profileName)
  if (profileName !== known) {
    setKnown(profileName)
    if (!name) setName(profileName)
  }
  const { visibility } = useSettings().settings.grove
  const avatar = groveAvatarFor({ ...profile, name })
  const canStart = name.trim() !== '' && !busy

  return (
    <form
      className={styles.start}
      onSubmit={(event) => {
        event.preventDefault()
        if (canStart) onStart(name, avatar)
      }}
    >
      <div>
        <h2>Choose how friends see you.</h2>
        <p>Your name and picture come from your Profile. Your uploaded photo is never shared.</p>
        <p>{whatFriendsSee(visibility)}</p>
      </div>
      <div className={styles.startName}>
        <GroveFace value={avatar} name={name} size={52} />
        <Field label="Name friends will see" error={error}>
          <TextInput value={name} onChange={setName} placeholder="Your name" maxLength={NAME_LENGTH} />
        </Field>
      </div>
      <Button type="submit" variant="primary" disabled={!canStart}>
        Start my grove
      </Button>
    </form>
  )
}
