import type { StickerPlacement } from '../diaryEntry.ts'
import { renderSticker } from './stickerGroups.ts'
import styles from './StickerPicture.module.css'

/** A picture that came by sync or from a backup must not fetch anything from elsewhere. */
const isOwnPicture = (src: string): boolean => src.startsWith('data:image/')

type StickerPictureProps = Pick<StickerPlacement, 'kind' | 'value'> & {
  readonly size?: number
  readonly photo?: { readonly src: string; readonly name: string } | undefined
}

export function StickerPicture({ kind, value, size = 32, photo }: StickerPictureProps) {
  if (kind === 'emoji') return <span style={{ fontSize: size * 0.78, lineHeight: 1 }}>{value}</span>
  if (kind === 'photo')
    return photo && isOwnPicture(photo.src) ? (
      <img className={styles.photo} src={photo.src} alt={photo.name} draggable={false} />
    ) : null
  // Our own drawings: an unknown id gives no markup.
  return <span className={styles.art} dangerouslySetInnerHTML={{ __html: renderSticker(value) }} />
}
