import { createStore } from 'zustand/vanilla'
import { dayKey } from '@/dates/dates.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { countWords, type DiaryEntryView } from '../diaryEntry.ts'
import { diaryService, type Sticker } from '../diaryService.ts'
import { entryTemplates, promptOfDay, type DiaryEntryType } from '../diaryWords.ts'
import { isPristineEntry } from '../entry/pristine.ts'
import { DIARY_LOCKED_ENTRY, newestFirst } from '../entryService.ts'
import {
  currentVaultFingerprint,
  getVaultKey,
  isVaultUnlocked,
  lockVault,
  vaultFingerprint,
} from '../vaultCrypto.ts'
import { VaultChangedError, type DiaryVault } from '../vaultRowService.ts'
import { createKeptEntries } from './keptEntries.ts'
import { createOldCopies } from './oldCopies.ts'
import { createProtection } from './protection.ts'

export type DiaryDeskState = {
  /** Undefined until it has been read. */
  readonly vault: DiaryVault | null | undefined
  /** Whether entries may be shown: there is no vault, or its key is held. */
  readonly isOpen: boolean
  /** Newest day first. */
  readonly entries: readonly DiaryEntryView[]
  readonly photos: readonly Sticker[]
  readonly loaded: boolean
  readonly entry: DiaryEntryView | null
  /** Changes whenever the editor has to begin anew with the entry's text. */
  readonly editorKey: number
  readonly status: 'saved' | 'saving' | 'failed'
  /** Why the diary was locked, when the user did not do it. */
  readonly notice: string
}

const quietMs = 700
/** Who types without a pause loses less than a second to a power cut. */
const longestMs = 900
const retryMs = 3000

const closed = { entries: [], photos: [], loaded: false, entry: null, status: 'saved' } as const
const codeOf = (error: unknown): unknown => (error as { code?: unknown } | null)?.code

const shownPart = (entry: DiaryEntryView | null): string =>
  JSON.stringify({ ...entry, updated_at: '', word_count: 0, encrypted: false })

/** What is open in the diary, and the way of every change to the disk. */
export function createDiaryDesk() {
  const state = createStore<DiaryDeskState>(() => ({
    ...closed,
    vault: undefined,
    isOpen: false,
    editorKey: 0,
    notice: '',
  }))
  const { getState, setState } = state
  const kept = createKeptEntries()
  const oldCopies = createOldCopies()
  const protection = () => ({ vault: Boolean(getState().vault) })

  let pending = false
  /** Counts edits of the open entry: a save that ends may be behind the typing. */
  let edits = 0
  let firstEditAt: number | null = null
  let timer: ReturnType<typeof setTimeout> | undefined
  let work: Promise<boolean> = Promise.resolve(true)
  /** Counts finished writes: a list that was read before one of them is out of date. */
  let writes = 0
  let loads = 0
  /** Ends once the whole diary is there, not just its last pages. */
  let reading: Promise<void> = Promise.resolve()

  /** The editor's text, read out only when somebody needs it. */
  let readBody: (() => string) | null = null
  function theEntry(): DiaryEntryView | null {
    const { entry } = getState()
    if (!entry || !readBody) return entry
    const read = readBody
    readBody = null
    const settled = { ...entry, content: read() }
    setState({ entry: settled })
    return settled
  }

  const show = (entry: DiaryEntryView | null) => {
    readBody = null
    setState(({ editorKey }) => ({ entry, editorKey: editorKey + 1 }))
  }
  const dropEntry = (id: string) => {
    kept.forget(id)
    setState(({ entries }) => ({ entries: entries.filter((entry) => entry.id !== id) }))
  }

  function waitToSave(ms: number): void {
    clearTimeout(timer)
    timer = setTimeout(() => void flushSave(), ms)
  }

  /** The vault on disk is not the one that was open here: nothing may be written, and nothing typed is lost. */
  async function lockOut(notice: string): Promise<void> {
    const entry = theEntry()
    if (pending && entry) await kept.keep(entry, { keyGoes: true })
    clearTimeout(timer)
    pending = false
    readBody = null
    lockVault()
    setState({ ...closed, isOpen: false, notice })
  }

  /** Another PC's text, which cannot be opened here, has taken the entry's place: the words get an entry of their own. */
  async function moveWords(): Promise<void> {
    const entry = theEntry()
    pending = false
    setState({ status: 'saved' })
    show(null)
    if (entry) await kept.keep(entry, { keyGoes: false })
    await loadDiary()
    toastSink()?.('This entry was replaced on another device. Your words are in a new one.', 'info')
  }

  async function writePending(): Promise<boolean> {
    clearTimeout(timer)
    firstEditAt = null
    const entry = theEntry()
    if (!pending || !entry) return true
    const written = edits
    try {
      await diaryService.save(entry, protection())
    } catch (error) {
      if (codeOf(error) === DIARY_LOCKED_ENTRY) {
        await moveWords()
        return true
      }
      if (error instanceof VaultChangedError) {
        await loadDiary().catch(() => undefined)
        if (pending) waitToSave(retryMs)
        return !pending
      }
      if (getState().status !== 'failed')
        toastSink()?.('Could not save the entry. Your words are kept, and Pellmora tries again.', 'error')
      setState({ status: 'failed' })
      waitToSave(retryMs)
      return false
    }
    writes += 1
    kept.forget(entry.id)
    const saved = { ...entry, word_count: countWords(entry.content) }
    setState(({ entries }) => {
      const listed = entries.map((one) => (one.id === saved.id ? saved : one))
      const isMoved = entries.some(({ id, entry_date }) => id === saved.id && entry_date !== saved.entry_date)
      return { entries: isMoved ? listed.sort(newestFirst) : listed }
    })
    if (edits !== written) return writePending()
    pending = false
    setState({ status: 'saved' })
    return true
  }

  /** Writes what is waiting; answers whether everything is on disk. */
  function flushSave(): Promise<boolean> {
    // One failure must not stop the saves after it, nor the lock that waits for this.
    work = work.then(writePending).catch(() => false)
    return work
  }

  function markChanged(): void {
    pending = true
    edits += 1
    if (getState().status === 'saved') setState({ status: 'saving' })
    firstEditAt ??= Date.now()
    waitToSave(Math.max(0, Math.min(quietMs, firstEditAt + longestMs - Date.now())))
  }

  /** `save` is false for a change that is still going on, such as a sticker under way. */
  function patchEntry(change: Partial<DiaryEntryView>, save = true): void {
    const entry = theEntry()
    if (!entry || entry.locked) return
    setState({ entry: { ...entry, ...change } })
    if (save) markChanged()
  }

  function typeBody(read: () => string): void {
    const { entry } = getState()
    if (!entry || entry.locked) return
    readBody = read
    markChanged()
  }

  /** Who goes on with an entry that is not saved yet goes on with its last words. */
  async function readEntries(unsaved: readonly DiaryEntryView[]): Promise<void> {
    const withUnsaved = (entries: readonly DiaryEntryView[]) =>
      entries.map((entry) => (!entry.locked && unsaved.find(({ id }) => id === entry.id)) || entry)
    const key = getVaultKey()
    let seen: number
    do {
      seen = writes
      const isCurrent = () => seen === writes && getState().isOpen && getVaultKey() === key
      const photos = await diaryService.getStickers()
      const entries = await diaryService.getAll(
        getState().loaded
          ? undefined
          : (newest) => isCurrent() && setState({ entries: withUnsaved(newest), photos, loaded: true }),
      )
      if (isCurrent()) setState({ entries: withUnsaved(entries), photos, loaded: true })
    } while (seen !== writes)
  }

  async function loadDiary(): Promise<void> {
    loads += 1
    const vault = await diaryService.getVault()
    const isOurs = vaultFingerprint(vault) === currentVaultFingerprint()
    if (!isOurs && (isVaultUnlocked() || pending)) await lockOut(vault ? new VaultChangedError().message : '')
    setState({ vault, isOpen: !vault || isVaultUnlocked() })
    if (!getState().isOpen) {
      setState(closed)
      return
    }
    const unsaved = await kept.putBack(protection()).catch(() => null)
    if (unsaved?.length !== 0)
      toastSink()?.(
        'Your last words are not saved yet. They are kept, and Pellmora tries again when you open the diary.',
        'error',
      )
    // Written here before the vault came from another PC. What cannot be written now is tried again the next time.
    if (vault) await diaryService.encryptAll().catch(() => undefined)
    reading = readEntries(unsaved ?? [])
    await reading
    if (vault) await oldCopies.seal(vault)
  }

  /** Another PC's newer text replaces what is shown, unless the user is changing it. */
  async function reloadAfterSync(): Promise<void> {
    await loadDiary()
    const { entry, entries } = getState()
    if (!entry || pending) return
    const fresh = entries.find(({ id }) => id === entry.id) ?? null
    if (shownPart(fresh) !== shownPart(entry)) show(fresh)
  }

  /** Locks in every case; what a full disk refuses is kept sealed. */
  async function lockDiary(): Promise<void> {
    const isSaved = await flushSave()
    const { vault } = getState()
    if (!vault || !isVaultUnlocked()) return
    const entry = theEntry()
    try {
      if (!isSaved && entry) await kept.keep(entry, { keyGoes: false })
    } finally {
      clearTimeout(timer)
      pending = false
      readBody = null
      lockVault()
      setState({ ...closed, isOpen: false, notice: '' })
    }
  }

  /** An entry that was opened and left as it was goes again. */
  async function leaveEntry(next?: string): Promise<void> {
    const { entry } = getState()
    if (!entry || entry.id === next || !isPristineEntry(entry)) return
    const isGone = await diaryService.delete(entry.id).then(
      () => true,
      () => false,
    )
    writes += 1
    if (isGone) dropEntry(entry.id)
  }

  async function openEntry(id: string): Promise<boolean> {
    if (!(await flushSave())) return false
    await leaveEntry(id)
    show(getState().entries.find((entry) => entry.id === id) ?? null)
    return true
  }

  /** The newest entry of the day, or the one that is named. */
  async function openDay(day: string, entryId?: string): Promise<boolean> {
    const find = () =>
      getState().entries.find(({ id, entry_date }) => (entryId ? id === entryId : entry_date === day))
    if (!find()) await reading.catch(() => undefined)
    const found = find()
    return found ? openEntry(found.id) : startEntry('free', day)
  }

  async function startEntry(type: DiaryEntryType, day = dayKey()): Promise<boolean> {
    if (!(await flushSave())) return false
    try {
      const id = await diaryService.save(
        {
          entry_date: day,
          entry_type: type,
          content: entryTemplates[type],
          prompt: type === 'prompt' ? promptOfDay(day) : '',
        },
        protection(),
      )
      writes += 1
      const started = await diaryService.getEntry(id)
      if (!started) return false
      setState(({ entries }) => ({ entries: [started, ...entries].sort(newestFirst) }))
      return await openEntry(id)
    } catch (error) {
      if (error instanceof VaultChangedError) await loadDiary()
      else toastSink()?.('Could not start an entry. Please try again.', 'error')
      return false
    }
  }

  async function deleteEntry({ id }: DiaryEntryView): Promise<void> {
    if (getState().entry?.id === id) {
      // A save on its way would bring the entry back.
      clearTimeout(timer)
      await work
    }
    try {
      await diaryService.delete(id)
    } catch (error) {
      const words = codeOf(error) === DIARY_LOCKED_ENTRY && error instanceof Error ? error.message : ''
      toastSink()?.(words || 'Could not delete the entry.', 'error')
      if (pending) waitToSave(quietMs)
      return
    }
    writes += 1
    if (getState().entry?.id === id) {
      clearTimeout(timer)
      pending = false
      setState({ status: 'saved' })
      show(null)
    }
    dropEntry(id)
    toastSink()?.('Entry deleted.', 'info')
  }

  async function settle(): Promise<void> {
    const isSaved = await flushSave()
    const refused = await kept.putBack(protection())
    if (!isSaved || refused.length > 0) throw new Error('The last words are not saved yet')
  }

  return {
    state,
    ...createProtection({ state, loadDiary, settle, onRewritten: () => (writes += 1) }),
    settle,
    loadDiary,
    reloadAfterSync,
    lockDiary,
    flushSave,
    patchEntry,
    typeBody,
    openEntry,
    openDay,
    startEntry,
    allRead: () => reading,
    deleteEntry,

    /** For text that does not come from the editor, which begins anew with it. */
    appendToBody(html: string): void {
      patchEntry({ content: (theEntry()?.content ?? '') + html })
      show(getState().entry)
    },

    /** The screen is left: the diary stays open, the entry does not. */
    async leave(): Promise<void> {
      const seen = loads
      // Others may write until the next visit: an old text must not be opened then.
      if ((await flushSave()) && seen === loads) setState({ entry: null, entries: [], loaded: false })
    },

    async reloadPhotos(): Promise<void> {
      setState({ photos: await diaryService.getStickers() })
    },
  }
}

export type DiaryDesk = ReturnType<typeof createDiaryDesk>

/** One for the page: words that could not be saved outlive a visit to another screen. */
export const diaryDesk = createDiaryDesk()
