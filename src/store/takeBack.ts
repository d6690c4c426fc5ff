import { playCue } from '@/sound/cues.ts'
import { errorsTold, toastSink, undoLabel, type ToastOptions, type ToastType } from '@/ui/toasts/toastSink.ts'

/** Answers whether something was taken back. */
type TakeBack = () => Promise<boolean>

/** What was done on one screen and can be taken back there, for its Ctrl+Z. */
export type TakeBacks = {
  /** The answer forgets it. */
  readonly add: (takeBack: TakeBack) => () => void
  readonly takeBackLast: TakeBack
}

export function createTakeBacks(): TakeBacks {
  let all: readonly TakeBack[] = []
  return {
    add(takeBack) {
      all = [...all, takeBack]
      return () => {
        all = all.filter((entry) => entry !== takeBack)
      }
    },
    takeBackLast: async () => all.at(-1)?.() ?? false,
  }
}

export type ChangeWithUndoOptions = Pick<ToastOptions, 'isOneOfMany'> & {
  /** Puts back what was there. Runs once, whoever asks first; when it fails the user may try again. */
  readonly restore: () => unknown
  /** Shown after a good Undo. */
  readonly restoredMessage?: string | undefined
  /** The screen's Ctrl+Z takes it back as well. */
  readonly takeBacks?: TakeBacks | undefined
  readonly change: () => unknown
  /** Told with an Undo once the change is done. */
  readonly message?: string | undefined
  readonly type?: ToastType
}

/**
 * Changes something that can be taken back: from a toast, by Ctrl+Z, or by both, which are then one entry. Resolves
 * when the change is done; rejects, with nothing to take back, when it fails.
 */
export async function changeWithUndo({
  change,
  restore,
  message,
  type = 'info',
  restoredMessage,
  takeBacks,
  isOneOfMany,
}: ChangeWithUndoOptions): Promise<true> {
  /** Aborted once it is taken back. */
  const used = new AbortController()
  let work: Promise<unknown> | null = (async () => change())()

  const goBack: TakeBack = async () => {
    playCue('undo')
    const told = errorsTold()
    try {
      await restore()
    } catch {
      // What was removed may exist nowhere but in `restore`.
      const again = { label: 'Try again', onClick: () => void goBack() }
      if (told === errorsTold())
        toastSink()?.('Could not undo that. Nothing was changed.', 'error', { action: again })
      return false
    }
    if (restoredMessage) toastSink()?.(restoredMessage, 'success')
    return true
  }

  const takeBack: TakeBack = async () => {
    if (used.signal.aborted) return false
    used.abort()
    forget?.()
    // Asked for while the change is still on its way; one that fails has been told by its maker.
    const isDone = work === null || (await work.then(() => true).catch(() => false))
    return isDone && goBack()
  }
  const forget = takeBacks?.add(takeBack)

  try {
    await work
  } catch (error) {
    forget?.()
    throw error
  }
  work = null
  if (message !== undefined && !used.signal.aborted) {
    const action = { label: undoLabel, onClick: () => void takeBack() }
    toastSink()?.(message, type, { action, until: used.signal, isOneOfMany })
  }
  return true
}
