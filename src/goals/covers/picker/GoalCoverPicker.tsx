/*
 * Lets the user pick a drawn scene, upload a picture or drop the choice, and hands the result to
 * `onSave`. A scene is saved at the first click; an uploaded file is shrunk first, then shown with
 * a slider for its position, and saved when confirmed. Saving and shrinking both go through the
 * same `run`, whose busy state disables the controls. Since either can outlast the dialog,
 * `isShown` is asked after the wait.
 */
import { useEffect, useRef, useState, type ChangeEvent } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Slider } from '@/ui/controls/Slider.tsx'
import type { ItemColor } from '@/ui/theme/itemColors.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useCloseWithCare } from '@/ui/dialogs/useCloseWithCare.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { Check, ImagePlus, Undo2 } from '@/ui/icons/icons.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import {
  goalCoverPresets,
  presetCover,
  resolveGoalCover,
  type CoveredGoal,
  type ResolvedCover,
} from '../coverPresets.ts'
import { GoalCover } from '../GoalCover.tsx'
import { GoalCoverArt } from '../GoalCoverArt.tsx'
import styles from './GoalCoverPicker.module.css'
import { shrinkCoverImage } from './shrinkCoverImage.ts'

type GoalCoverPickerProps = {
  readonly isOpen: boolean
  readonly goal: CoveredGoal
  /** The scenes take the colour of the goal. */
  readonly hue?: ItemColor
  readonly onClose: () => void
  /** An answer of false says that the failure has been reported; the dialog then stays. */
  readonly onSave: (cover: string | null, coverPos: number | null) => unknown
}

/** Chooses the goal's banner: one of the drawn scenes, a picture of the user's own, or the one that is picked for it. */
export const GoalCoverPicker = ({ isOpen, ...props }: GoalCoverPickerProps) =>
  isOpen ? <OpenPicker {...props} /> : null

/**
 * The position is a percentage down the picture, 0 for the top and 100 for the bottom, and is
 * saved as the goal's `cover_pos`.
 */
type Picture = { readonly dataUrl: string; readonly position: number }
const middle = 50

/**
 * Mounted only while the dialog is open, so each opening starts at the scenes, without the picture
 * of an earlier one.
 */
function OpenPicker({ goal, hue, onClose, onSave }: Omit<GoalCoverPickerProps, 'isOpen'>) {
  // Decides the view: null shows the scenes, a picture shows the preview with its own footer. Back
  // sets it to null again and saves nothing.
  const [picture, setPicture] = useState<Picture | null>(null)
  const { isBusy, run } = useInFlight()
  const toast = useToast()
  const file = useRef<HTMLInputElement>(null)
  const isShown = useIsShown()
  const busy = isBusy()
  const close = useCloseWithCare(onClose, picture, false, busy)
  const current = resolveGoalCover(goal)

  // A null cover removes the choice, and the position is null for everything but a picture.
  const save = (cover: string | null, position: number | null) =>
    run(async () => {
      try {
        // Any answer but false closes the dialog, undefined included. If it has gone while the
        // save ran, `onClose` is not called, as it could shut a dialog opened since.
        if ((await onSave(cover, position)) !== false && isShown.current) onClose()
      } catch (error) {
        // Only a thrown error is reported here, and even when the dialog has gone, because the
        // user would otherwise believe the cover was saved. The dialog stays open for another try.
        console.error('The cover could not be saved.', error)
        toast?.showToast('The cover could not be saved. Try again.', 'error')
      }
    })

  const prepare = (event: ChangeEvent<HTMLInputElement>) => {
    // The file is taken out before the input is cleared, since clearing empties its list. Without
    // a chosen file nothing happens.
    const chosen = event.target.files?.[0]
    // Or choosing the same file once more would be no change.
    event.target.value = ''
    if (!chosen) return
    void run(async () => {
      try {
        const { dataUrl } = await shrinkCoverImage(chosen)
        // Nothing is saved yet. The picture starts at the middle, 50, and the slider moves it from
        // there.
        setPicture({ dataUrl, position: middle })
      } catch (error) {
        // An error's own message is shown if it has one; anything else thrown, or an empty
        // message, gives the general sentence.
        const reason = error instanceof Error && error.message
        // Unlike a failed save, this is of no interest once the dialog has gone, since nothing was
        // to be kept yet.
        if (isShown.current) toast?.showToast(reason || 'That picture could not be used as a cover.', 'info')
      }
    })
  }

  // Remove cover is open to pictures and chosen scenes, but not to the default scene, which is
  // what removing would lead to anyway.
  const footer = picture ? (
    <>
      <Button disabled={busy} onClick={() => setPicture(null)}>
        Back
      </Button>
      <Button variant="primary" busy={busy} onClick={() => void save(picture.dataUrl, picture.position)}>
        Use this image
      </Button>
    </>
  ) : (
    <>
      <Button
        variant="quiet"
        icon={Undo2}
        disabled={busy || (current.kind === 'preset' && !current.chosen)}
        onClick={() => void save(null, null)}
      >
        Remove cover
      </Button>
      <Button icon={ImagePlus} busy={busy} onClick={() => file.current?.click()}>
        Upload your own image
      </Button>
    </>
  )

  // The file input stands outside both views, so its ref holds whichever one is shown. Moving the
  // slider replaces only the position and keeps the picture's data.
  return (
    <Modal isOpen onClose={close} title="Goal cover" size="lg" footer={footer}>
      {picture ? (
        <PictureView
          picture={picture}
          onMove={(position) => setPicture({ ...picture, position })}
          disabled={busy}
        />
      ) : (
        <SceneView hue={hue} current={current} busy={busy} onPick={(cover) => void save(cover, null)} />
      )}
      <input ref={file} type="file" accept="image/*" hidden onChange={prepare} />
    </Modal>
  )
}

/** Work may end after the dialog has gone, or in front of its next opening. */
function useIsShown() {
  // A ref and not state: code that resumes after an `await` reads the present value, not the one
  // from the render it started in.
  const isShown = useRef(true)
  useEffect(() => {
    // Set again on each mount, because React's Strict Mode runs the cleanup once and then the
    // effect anew; the ref would otherwise stay false.
    isShown.current = true
    return () => {
      isShown.current = false
    }
  }, [])
  return isShown
}

type SceneViewProps = {
  readonly hue: ItemColor | undefined
  readonly current: ResolvedCover
  readonly busy: boolean
  /**
   * Gets the text as it is stored, such as "preset:lake", not the bare scene id.
   */
  readonly onPick: (cover: string) => void
}

function SceneView({ hue, current, busy, onPick }: SceneViewProps) {
  // The scene that merely stands in for a missing choice gives null, so no button is marked as
  // pressed. While busy, the buttons are only `aria-disabled` and keep the focus, which is why the
  // click handler checks `busy` itself.
  const chosen = current.kind === 'preset' && current.chosen ? current.id : null
  return (
    <>
      <div className={styles.scenes} data-hue={hue}>
        {goalCoverPresets.map(({ id, label }) => (
          <button
            key={id}
            type="button"
            className={`column hint ${styles.scene}`}
            aria-label={`${label} cover`}
            aria-pressed={id === chosen}
            aria-disabled={busy}
            onClick={() => !busy && onPick(presetCover(id))}
          >
            <span className={styles.art}>
              <GoalCoverArt id={id} />
              {id === chosen && (
                <span className={`centred ${styles.mark}`}>
                  <Check size={14} />
                </span>
              )}
            </span>
            {label}
          </button>
        ))}
      </div>
      <p className={`hint ${styles.hint}`}>
        Pictures are shrunk on this PC and kept with the goal. Remove cover goes back to the one picked for
        you.
      </p>
    </>
  )
}

type PictureViewProps = {
  readonly picture: Picture
  readonly disabled: boolean
  readonly onMove: (position: number) => void
}

/**
 * The goal made up here needs no id: the cover is the whole data URL and not a mark, so
 * `GoalCover` has nothing to read from the store. It draws the picture as the saved banner would
 * show it, hidden from screen readers, so the box around it carries the label.
 */
const PictureView = ({ picture, disabled, onMove }: PictureViewProps) => (
  <div className={`column ${styles.preview}`}>
    <div role="img" aria-label="Preview of your cover" className={styles.picture}>
      <GoalCover goal={{ cover: picture.dataUrl, cover_pos: picture.position }} />
    </div>
    <label className={`column hint ${styles.focal}`}>
      Focal point: which part stays in view
      <Slider label="Vertical focal point" value={picture.position} onChange={onMove} disabled={disabled} />
    </label>
  </div>
)
