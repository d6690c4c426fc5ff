import { format } from 'date-fns'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { leadBackToRow } from '@/notes/editor/leadIntoText.ts'
import { htmlToPlainText } from '@/notes/noteText.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import { useConfirm, type Confirm } from '@/ui/dialogs/confirm.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { diaryStore, type DiaryState } from '../store/diaryStore.ts'
import { dayOfEntry, type DiaryEntryView, type StickerPlacement } from '../diaryEntry.ts'
import { diaryService } from '../diaryService.ts'
import { soundsDistressed } from '../insights/insights.ts'
import { deletePhoto } from '../stickers/deletePhoto.ts'
import { newPlacement } from '../stickers/placement.ts'
import { StickerLayer } from '../stickers/StickerLayer.tsx'
import { StickerMaker } from '../stickers/StickerMaker.tsx'
import { StickerTray } from '../stickers/StickerTray.tsx'
import { CheckInBox } from './CheckInBox.tsx'
import { EntryBody } from './EntryBody.tsx'
import styles from './EntryEditor.module.css'
import { EntryHead } from './EntryHead.tsx'
import { EntryTitle } from './EntryTitle.tsx'
import { MoodBar } from './MoodBar.tsx'
import { SupportCard } from './SupportCard.tsx'
import { ThatDayPanel } from './ThatDayPanel.tsx'

type EntryEditorProps = {
  readonly entry: DiaryEntryView
  readonly state: DiaryState
  /** Of all entries. */
  readonly customTags: readonly string[]
  readonly isSupportHidden: boolean
  readonly onHideSupport: () => void
}

const { patchEntry } = diaryStore
const addToBody = (html: string) => diaryStore.changeBody((content) => content + html)

/** The entry may be closed, or another one open, when an Undo is pressed. */
function changeStickers(
  id: string,
  change: (stickers: readonly StickerPlacement[]) => readonly StickerPlacement[],
): void {
  const { entry } = diaryStore.state.getState()
  if (entry?.id !== id) throw new Error('The entry is no longer open')
  patchEntry({ stickers: change(entry.stickers) })
}

const removeSticker = (entryId: string, placement: StickerPlacement) =>
  changeWithUndo({
    message: 'Sticker removed.',
    change: () => changeStickers(entryId, (all) => all.filter(({ id }) => id !== placement.id)),
    restore: () =>
      changeStickers(entryId, (all) =>
        all.some(({ id }) => id === placement.id) ? all : [...all, placement],
      ),
  })

/** Mounted anew for each entry. */
export function EntryEditor({ entry, state, customTags, isSupportHidden, onHideSupport }: EntryEditorProps) {
  const confirm = useConfirm()
  const { run } = useInFlight()
  const stickersRef = useRef<HTMLButtonElement>(null)
  const [stickers, setStickers] = useState<'tray' | 'maker' | null>(null)
  const takesCaret = state.caretIn === entry.id
  const closeStickers = () => setStickers(null)

  const place = (kind: StickerPlacement['kind'], value: string) =>
    changeStickers(entry.id, (all) => [...all, newPlacement(kind, value)])
  const keepPhoto = async (src: string) => {
    try {
      const id = await diaryService.addSticker(src)
      place('photo', id)
      toastSink()?.('Sticker saved', 'success')
      return true
    } catch {
      toastSink()?.('Could not save the sticker. Please try again.', 'error')
      return false
    }
  }
  const askWithoutTray: Confirm = (question) => {
    // It would lie over the question.
    flushSync(closeStickers)
    return confirm(question)
  }
  const askToDelete = async () => {
    const isSure = await confirm({
      title: `Delete the entry from ${format(dayOfEntry(entry), 'EEEE, MMM d')}?`,
      body: "The entry and its stickers are removed. This can't be undone.",
      tone: 'danger',
      confirmLabel: 'Delete entry',
      cancelLabel: 'Keep it',
    })
    if (isSure) await diaryStore.deleteEntry(entry)
  }

  const stickerLayer = entry.stickers.length > 0 && (
    <StickerLayer
      placements={entry.stickers}
      photos={state.photos}
      onChange={(stickers) => patchEntry({ stickers })}
      onRemove={(placement) => void removeSticker(entry.id, placement)}
    />
  )

  return (
    <div className={styles.columns}>
      <article className={`column ${styles.entry}`} onKeyDown={leadBackToRow}>
        <EntryHead
          entry={entry}
          status={state.status}
          isProtected={Boolean(state.vault)}
          stickersRef={stickersRef}
          onDate={(entry_date) => patchEntry({ entry_date })}
          onStickers={() => setStickers(stickers === 'tray' ? null : 'tray')}
          onDelete={() => void askToDelete()}
        />
        <EntryTitle entry={entry} />
        <MoodBar
          mood={entry.mood_score}
          emotions={entry.emotions}
          tags={entry.tags}
          customTags={customTags}
          onChange={patchEntry}
        />
        {!isSupportHidden && soundsDistressed(htmlToPlainText(entry.content)) && (
          <SupportCard onHide={onHideSupport} />
        )}
        {entry.entry_type === 'checkin' ? (
          <div className={styles.checkIn}>
            <CheckInBox
              takesCaret={takesCaret}
              text={state.text}
              onChange={(content) => patchEntry({ content })}
            />
            {stickerLayer}
          </div>
        ) : (
          <EntryBody
            type={entry.entry_type}
            day={entry.entry_date}
            prompt={entry.prompt}
            text={state.text}
            takesCaret={takesCaret}
            overlay={stickerLayer}
          />
        )}
      </article>
      <ThatDayPanel key={entry.entry_date} day={entry.entry_date} onAdd={addToBody} />
      {stickers === 'tray' && (
        <StickerTray
          anchor={stickersRef}
          photos={state.photos}
          onPick={(kind, value) => {
            place(kind, value)
            closeStickers()
          }}
          onMake={() => setStickers('maker')}
          onDeletePhoto={(photo) => void run(() => deletePhoto(photo, askWithoutTray))}
          onClose={closeStickers}
        />
      )}
      <StickerMaker isOpen={stickers === 'maker'} onClose={closeStickers} onSave={keepPhoto} />
    </div>
  )
}
