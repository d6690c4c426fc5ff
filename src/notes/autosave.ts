import { createStore } from 'zustand/vanilla'
import type { NoteBody } from './note.ts'
import type { TextBlock } from './textBlocks.ts'

/** What was typed into one note. The text is read out of the editor only when its turn to be written comes. */
export type NoteEdit = {
  readonly title?: string
  readonly body?: () => Partial<NoteBody>
  /** The same text in blocks, so that of a long one only the changed part has to be written. */
  readonly blocks?: () => readonly TextBlock[]
}
export type SaveState = 'saved' | 'saving' | 'failed'

type AutosaveOptions = {
  readonly write: (id: string, edit: NoteEdit) => Promise<unknown>
  /** Told once, however often it is tried again. */
  readonly onFailed: () => void
}

const quietMs = 600
/** Who types without a pause loses less than a second to a power cut. */
const longestMs = 850
const retryMs = 3000

/** Keeps every edit until it is on disk. */
export function createAutosave({ write, onFailed }: AutosaveOptions) {
  const state = createStore<{
    readonly status: SaveState
    readonly titles: Readonly<Record<string, string>>
  }>(() => ({ status: 'saved', titles: {} }))
  const edits = new Map<string, NoteEdit>()
  let timer: ReturnType<typeof setTimeout> | undefined
  let firstAt: number | null = null
  let work: Promise<unknown> = Promise.resolve()

  const wait = (ms: number) => {
    clearTimeout(timer)
    timer = setTimeout(() => void flush(), ms)
  }

  async function writeAll(): Promise<void> {
    firstAt = null
    let failure: unknown
    for (const [id, edit] of edits) {
      try {
        await write(id, edit)
        // A newer edit holds this one as well, and is written after it.
        if (edits.get(id) === edit) edits.delete(id)
      } catch (error) {
        failure = error
      }
    }
    if (failure) throw failure
    if (edits.size === 0) state.setState({ status: 'saved', titles: {} })
  }

  /** Writes what is waiting; answers whether everything is on disk. */
  async function flush(): Promise<boolean> {
    clearTimeout(timer)
    const outcome = work.then(writeAll).then(
      () => true,
      () => {
        if (state.getState().status !== 'failed') onFailed()
        state.setState({ status: 'failed' })
        wait(retryMs)
        return false
      },
    )
    work = outcome
    return outcome
  }

  return {
    state,
    flush,
    edit(id: string, edit: NoteEdit): void {
      edits.set(id, { ...edits.get(id), ...edit })
      const { status, titles } = state.getState()
      if (status === 'saved' || edit.title !== undefined)
        state.setState({
          status: status === 'failed' ? 'failed' : 'saving',
          titles: edit.title === undefined ? titles : { ...titles, [id]: edit.title },
        })
      firstAt ??= Date.now()
      wait(Math.max(0, Math.min(quietMs, firstAt + longestMs - Date.now())))
    },
    pending: (id: string): NoteEdit | undefined => edits.get(id),
    /** For a note that is gone. */
    forget: (id: string): void => void edits.delete(id),
  }
}
