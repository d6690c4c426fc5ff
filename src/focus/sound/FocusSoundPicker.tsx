import { useId, useRef, type ChangeEvent } from 'react'
import { isBuiltinTrackId, trackGroups, type Track, type TrackRef, type UserTrack } from '@/sound/tracks.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Headphones, Music, Trash2, Upload, Waves } from '@/ui/icons/icons.tsx'
import styles from './FocusSoundPicker.module.css'
import type { Notify } from '@/settings/rows/settingEntry.ts'

type FocusSoundPickerProps = {
  readonly playlist?: readonly UserTrack[]
  readonly current: TrackRef
  readonly onPick: (track: Track) => void
  readonly onAdd: (track: UserTrack) => void
  readonly onRemove: (id: string) => void
  readonly notify: Notify
}

const largestFile = 5 * 1024 * 1024
const groupIcons = { lofi: Headphones, ambient: Waves, yours: Music } as const

const readAsDataUrl = (file: File): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })

export function FocusSoundPicker({
  playlist = [],
  current,
  onPick,
  onAdd,
  onRemove,
  notify,
}: FocusSoundPickerProps) {
  const name = useId()
  const chooser = useRef<HTMLInputElement>(null)

  const add = async (event: ChangeEvent<HTMLInputElement>) => {
    const file = event.target.files?.[0]
    // Emptied, so that choosing the same file again is a change as well.
    event.target.value = ''
    if (!file) return
    if (file.size > largestFile) {
      notify('That file is over 5 MB. Choose a smaller MP3.', 'error')
      return
    }
    try {
      const src = await readAsDataUrl(file)
      onAdd({ id: String(Date.now()), name: file.name.replace(/\.[^.]*$/, ''), src, type: 'file' })
    } catch {
      notify('That file could not be read.', 'error')
    }
  }

  return (
    <div className={`column ${styles.picker}`}>
      <div className="row hint">
        <Button size="sm" icon={Upload} onClick={() => chooser.current?.click()}>
          Add an MP3
        </Button>
        <span>(up to 5 MB)</span>
        <input
          ref={chooser}
          type="file"
          accept="audio/mp3,audio/mpeg"
          aria-label="MP3 file"
          hidden
          onChange={(event) => void add(event)}
        />
      </div>
      <div role="radiogroup" aria-label="Focus sound" className={`column ${styles.groups}`}>
        {trackGroups(playlist).map(({ key, label, tracks }) => {
          const Icon = groupIcons[key]
          return (
            <div key={key} className={styles.group}>
              <p className={`row caption ${styles.heading}`}>
                <Icon size={15} />
                {label}
              </p>
              {tracks.map((track) => (
                <div key={track.id} className={`row pressable ${styles.track}`}>
                  <label className={`row grow ${styles.choice}`}>
                    <input
                      type="radio"
                      name={name}
                      className="visually-hidden"
                      checked={current.id === track.id}
                      onChange={() => onPick(track)}
                    />
                    <Icon size={16} />
                    <span className={styles.words}>
                      <span className={`truncate name ${styles.name}`}>{track.name}</span>
                      {'blurb' in track && <span className="caption">{track.blurb}</span>}
                    </span>
                  </label>
                  <span className="caption">{isBuiltinTrackId(track.id) ? 'Built-in' : 'Yours'}</span>
                  {!isBuiltinTrackId(track.id) && (
                    <IconButton
                      size="sm"
                      icon={Trash2}
                      label={`Remove ${track.name}`}
                      onClick={() => onRemove(track.id)}
                    />
                  )}
                </div>
              ))}
            </div>
          )
        })}
      </div>
    </div>
  )
}
