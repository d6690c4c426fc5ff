import { useRef, useState, type RefObject } from 'react'
import { Pill } from '@/ui/controls/Pill.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Search, ShoppingBag, Trash2, Upload } from '@/ui/icons/icons.tsx'
import { menuRule } from '@/ui/menus/placement.ts'
import { Popover } from '@/ui/menus/Popover.tsx'
import type { StickerPlacement } from '../diaryEntry.ts'
import type { Sticker } from '../diaryService.ts'
import { starterEmoji } from '../diaryWords.ts'
import { searchStickers, stickerGroups } from './stickerGroups.ts'
import { StickerPicture } from './StickerPicture.tsx'
import styles from './StickerTray.module.css'

type StickerTrayProps = {
  readonly anchor: RefObject<HTMLElement | null>
  readonly photos: readonly Sticker[]
  readonly onPick: (kind: StickerPlacement['kind'], value: string) => void
  readonly onMake: () => void
  readonly onDeletePhoto: (sticker: Sticker) => void
  readonly onClose: () => void
}

const tabs = [...stickerGroups, { id: 'emoji', label: 'Emoji' }, { id: 'photos', label: 'Photos' }]

export function StickerTray({ anchor, photos, onPick, onMake, onDeletePhoto, onClose }: StickerTrayProps) {
  const [text, setText] = useState('')
  const [tab, setTab] = useState('moods')
  const search = useRef<HTMLInputElement>(null)
  const isSearching = text.trim() !== ''
  const art = isSearching ? searchStickers(text) : (stickerGroups.find(({ id }) => id === tab)?.items ?? [])

  return (
    <Popover
      role="dialog"
      aria-label="Stickers"
      anchor={anchor}
      rule={menuRule('end')}
      className={styles.tray}
      firstFocus={() => search.current}
      onClose={onClose}
    >
      <TextInput
        ref={search}
        type="search"
        icon={Search}
        size="sm"
        placeholder="Search stickers"
        aria-label="Search stickers"
        value={text}
        onChange={setText}
      />
      {!isSearching && (
        <div className={`wrap ${styles.tabs}`} role="group" aria-label="Sticker groups">
          {tabs.map(({ id, label }) => (
            <button key={id} type="button" aria-pressed={id === tab} onClick={() => setTab(id)}>
              {label}
            </button>
          ))}
        </div>
      )}
      <div className={styles.grid}>
        {art.map(({ id, name }) => (
          <button
            key={id}
            type="button"
            className={`centred pressable ${styles.pick}`}
            title={name}
            aria-label={`Sticker ${name}`}
            onClick={() => onPick('art', id)}
          >
            <StickerPicture kind="art" value={id} />
          </button>
        ))}
        {!isSearching &&
          tab === 'emoji' &&
          starterEmoji.map((emoji) => (
            <button
              key={emoji}
              type="button"
              className={`centred pressable ${styles.pick}`}
              aria-label="Sticker"
              onClick={() => onPick('emoji', emoji)}
            >
              <StickerPicture kind="emoji" value={emoji} />
            </button>
          ))}
        {!isSearching && tab === 'photos' && (
          <>
            <button
              type="button"
              className={`centred ${styles.make}`}
              title="Make a sticker from a photo"
              aria-label="Make a sticker from a photo"
              onClick={onMake}
            >
              <Upload size={18} />
            </button>
            {photos.map((photo) => (
              <span key={photo.id} className={styles.photo}>
                <button
                  type="button"
                  className={`centred pressable ${styles.pick}`}
                  onClick={() => onPick('photo', photo.id)}
                >
                  <StickerPicture kind="photo" value={photo.id} photo={photo} />
                </button>
                <button
                  type="button"
                  className={`centred ${styles.delete}`}
                  aria-label="Delete sticker"
                  onClick={() => onDeletePhoto(photo)}
                >
                  <Trash2 size={11} />
                </button>
              </span>
            ))}
          </>
        )}
      </div>
      {isSearching && art.length === 0 && (
        <p className={`hint ${styles.none}`}>No sticker matches &quot;{text}&quot;.</p>
      )}
      <button
        type="button"
        disabled
        className={`row hint ${styles.shop}`}
        title="The sticker shop opens when coins arrive"
      >
        <ShoppingBag size={15} />
        Sticker shop
        <Pill>Soon</Pill>
      </button>
    </Popover>
  )
}
