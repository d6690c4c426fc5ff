import { useId, useRef, useState } from 'react'
import { goalColors } from '@/goals/goalRules.ts'
import type { Profile } from '@/settings/profile.tsx'
import { squarePhoto } from '@/settings/shrinkPhoto.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { ColorSwatches } from '@/ui/controls/ColorSwatches.tsx'
import { AvatarPicture } from '@/ui/icons/AvatarPicture.tsx'
import { Upload } from '@/ui/icons/icons.tsx'
import { mascotAvatars, mascotValue } from '@/ui/mascots/mascots.tsx'
import styles from './PictureChoice.module.css'

const photoPixels = 320

type Picture = { readonly value: string; readonly name: string }
const animated: readonly Picture[] = mascotAvatars.map(({ id, name }) => ({ value: mascotValue(id), name }))
const still: readonly Picture[] = [1, 2, 3, 4, 5].map((number) => ({
  value: `./avatars/avatar${number}.gif`,
  name: `Mascot ${number}`,
}))

type PicturesProps = {
  readonly legend: string
  readonly pictures: readonly Picture[]
  readonly value: string | null
  readonly onChange: (value: string) => void
}

function Pictures({ legend, pictures, value, onChange }: PicturesProps) {
  const group = useId()
  return (
    <fieldset className={styles.pictures}>
      <legend>{legend}</legend>
      {pictures.map((picture) => (
        <label key={picture.value} title={picture.name}>
          <input
            type="radio"
            name={group}
            aria-label={picture.name}
            checked={value === picture.value}
            onChange={() => onChange(picture.value)}
          />
          <AvatarPicture value={picture.value} />
        </label>
      ))}
    </fieldset>
  )
}

type PictureChoiceProps = {
  readonly profile: Profile
  readonly onChange: (fields: Partial<Profile>) => void
}

async function readPhoto(file: File): Promise<string> {
  const address = URL.createObjectURL(file)
  try {
    return await squarePhoto(address, photoPixels, 0.86)
  } finally {
    URL.revokeObjectURL(address)
  }
}

export function PictureChoice({ profile, onChange }: PictureChoiceProps) {
  const picker = useRef<HTMLInputElement>(null)
  const [isUnreadable, setUnreadable] = useState(false)
  const choose = (photo: string | null) => {
    setUnreadable(false)
    onChange({ photo })
  }
  return (
    <section className={styles.picture} aria-label="Picture">
      <div className={styles.buttons}>
        <Button icon={Upload} onClick={() => picker.current?.click()}>
          Upload a photo
        </Button>
        {profile.photo && (
          <Button variant="quiet" onClick={() => choose(null)}>
            Remove
          </Button>
        )}
        <input
          ref={picker}
          type="file"
          accept="image/*"
          hidden
          onChange={({ currentTarget }) => {
            const [file] = currentTarget.files ?? []
            // So that the same file can be chosen again.
            currentTarget.value = ''
            if (file) readPhoto(file).then(choose, () => setUnreadable(true))
          }}
        />
      </div>
      {isUnreadable && (
        <p role="alert" className={styles.error}>
          That image could not be read. Try a JPG or PNG.
        </p>
      )}
      <Pictures legend="Animated mascots" pictures={animated} value={profile.photo} onChange={choose} />
      <Pictures legend="Mascots" pictures={still} value={profile.photo} onChange={choose} />
      {!profile.photo && (
        <ColorSwatches
          label="Badge color"
          colors={goalColors}
          value={profile.color}
          onChange={(color) => onChange({ color })}
        />
      )}
    </section>
  )
}
