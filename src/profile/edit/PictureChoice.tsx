import { useRef, useState } from 'react'
import { goalColors } from '@/goals/goalRules.ts'
import type { Profile } from '@/settings/profile.tsx'
import { squarePhoto } from '@/settings/shrinkPhoto.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { ColorSwatches } from '@/ui/controls/ColorSwatches.tsx'
import { Upload } from '@/ui/icons/icons.tsx'
import styles from './PictureChoice.module.css'

const photoPixels = 320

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
      {!profile.photo && (
        <ColorSwatches colors={goalColors} value={profile.color} onChange={(color) => onChange({ color })} />
      )}
    </section>
  )
}
