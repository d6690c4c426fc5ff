import { createStore } from 'zustand/vanilla'
import { onAppHidden } from '@/platform/index.ts'

/**
 * What was typed into one row, by column. A member that is a function is read only when its turn to be written comes: the
 * text of an editor is long, and a key must stay cheap.
 */
type Edit = object

export type SaveState = 'saved' | 'saving' | 'failed'

type AutosaveOptions<E extends Edit> = {
  readonly write: (id: string, edit: E) => Promise<unknown>
  /** Told once, however often it is tried again. */
  readonly onFailed: () => void
  /** How long a pause in the typing is waited for. */
  readonly quietMs?: number
}

/** Who types without a pause loses less than a second to a power cut. */
const longestMs = 850
const retryMs = 3000

/** Words that wait for the disk, wherever they are kept, with the way to give them up. */
const unsaved = new Map<{ readonly size: number }, () => unknown>()

export const watchUnsaved = (words: { readonly size: number }, giveUp: () => unknown): void =>
  void unsaved.set(words, giveUp)
export const hasUnsavedWords = (): boolean => [...unsaved.keys()].some(({ size }) => size > 0)
export const forgetUnsavedWords = (): void => unsaved.forEach((giveUp) => void giveUp())

/** Keeps every edit until it is on disk. */
export function createAutosave<E extends Edit>({ write, onFailed, quietMs = 600 }: AutosaveOptions<E>) {
  const state = createStore<{
    readonly status: SaveState
    /** What waits, by row. It is told of anew only for what a screen can show: functions are not called for that. */
    readonly edits: Readonly<Partial<Record<string, E>>>
  }>(() => ({ status: 'saved', edits: {} }))
  const edits = new Map<string, E>()
  let timer: ReturnType<typeof setTimeout> | undefined
  let firstAt: number | null = null
  let work: Promise<unknown> = Promise.resolve()

  const wait = (ms: number) => {
    clearTimeout(timer)
    timer = setTimeout(() => void flush(), ms)
  }
  const show = (status: SaveState) => state.setState({ status, edits: Object.fromEntries(edits) })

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
    if (edits.size === 0 && state.getState().status !== 'saved') show('saved')
  }

  /** Writes what is waiting; answers whether everything is on disk. */
  async function flush(): Promise<boolean> {
    clearTimeout(timer)
    const outcome = work.then(writeAll).then(
      () => true,
      () => {
        if (state.getState().status !== 'failed') onFailed()
        show('failed')
        wait(retryMs)
        return false
      },
    )
    work = outcome
    return outcome
  }

  function edit(id: string, change: E): void {
    edits.set(id, { ...edits.get(id), ...change })
    const { status } = state.getState()
    const isShown = Object.values(change).some((value) => typeof value !== 'function')
    if (status === 'saved' || isShown) show(status === 'failed' ? 'failed' : 'saving')
    firstAt ??= Date.now()
    wait(Math.max(0, Math.min(quietMs, firstAt + longestMs - Date.now())))
  }

  /** Forgets everything that waits, and answers it. */
  function take(ids: readonly string[] = [...edits.keys()]): readonly (readonly [string, E])[] {
    const taken = ids.flatMap((id) => {
      const waiting = edits.get(id)
      return waiting && edits.delete(id) ? [[id, waiting] as const] : []
    })
    if (taken.length > 0) show(edits.size > 0 ? state.getState().status : 'saved')
    return taken
  }

  watchUnsaved(edits, () => take())

  // A window that goes away takes what is still in it along.
  if (typeof window !== 'undefined') {
    const saveNow = () => void flush()
    onAppHidden(saveNow)
    window.addEventListener('pagehide', saveNow)
    window.addEventListener('visibilitychange', () => {
      if (document.visibilityState === 'hidden') saveNow()
    })
  }

  return {
    state,
    flush,
    edit,
    take,
    pending: (id: string): E | undefined => edits.get(id),
    /** Everything that waits, by row. */
    waiting: edits as ReadonlyMap<string, E>,

    /**
     * Deletes rows, in turn with what is written: words that still wait would bring them back. They go with their rows, and
     * wait on when these cannot be deleted.
     */
    removing<T>(ids: readonly string[], remove: () => Promise<T>): Promise<T> {
      const removal = flush()
        .then(remove)
        .then((answer) => {
          take(ids)
          return answer
        })
      work = removal.catch(() => undefined)
      return removal
    },
  }
}
