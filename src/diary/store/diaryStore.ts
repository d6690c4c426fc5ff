import { createStore } from 'zustand/vanilla'
import { dayKey } from '@/dates/dates.ts'
import { livedDay } from '@/dates/livedDay.ts'
import { newId } from '@/platform/index.ts'
import { createAutosave, type SaveState } from '@/store/autosave.ts'
import { withoutRows } from '@/store/drafts.ts'
import { createRowStore } from '@/store/rowStore.ts'
import { unlessChanged } from '@/store/unlessChanged.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { countWords, toEntryView, type DiaryEntryView } from '../diaryEntry.ts'
import { diaryService, type Sticker } from '../diaryService.ts'
import { entryTemplates, promptOfDay, type DiaryEntryType } from '../diaryWords.ts'
import { isPristineEntry } from '../entry/pristine.ts'
import { DIARY_LOCKED_ENTRY, newestFirst } from '../entryService.ts'
import { saveLastWords } from '../lock/useDiaryKey.ts'
import {
  currentVaultFingerprint,
  getVaultKey,
  isVaultUnlocked,
  lockVault,
  vaultFingerprint,
} from '../vaultCrypto.ts'
import { VaultChangedError, type DiaryVault } from '../vaultRowService.ts'
import { isTyped, isWhole, withEdit, withEntry, withFields, type EntryEdit } from './entryEdits.ts'
import { createKeptEntries } from './keptEntries.ts'
import { createOldCopies } from './oldCopies.ts'
import { createProtection, type Lock } from './protection.ts'
import { createSealing } from './sealing.ts'
import { watchLock } from './watchLock.ts'

type DiaryRows = {
  /** Newest day first. */
  readonly entries: readonly DiaryEntryView[]
  readonly photos: readonly Sticker[]
}

export type DiaryState = DiaryRows &
  Lock & {
    /** Whether entries may be shown: there is no vault, or its key is held. */
    readonly isOpen: boolean
    readonly loaded: boolean
    /** The open one, as it was typed; what stands in its editor is added when it is saved. */
    readonly entry: DiaryEntryView | null
    /** The entry that was opened to be written in: its text takes the caret. */
    readonly caretIn: string | null
    /** Of that entry, as it was typed last, for its editor. Another object is a text that did not come from there. */
    readonly text: { readonly read: () => string }
    readonly status: SaveState
  }

const nothing: DiaryRows = { entries: [], photos: [] }
const codeOf = (error: unknown): unknown => (error as { code?: unknown } | null)?.code

/** The diary as the page shows it, and the way of every change to the disk. */
export function createDiaryStore() {
  const state = createStore<DiaryState>(() => ({
    ...nothing,
    vault: undefined,
    isOpen: false,
    loaded: false,
    entry: null,
    caretIn: null,
    text: { read: readText },
    status: 'saved',
    notice: '',
  }))
  const { getState, setState } = state
  const kept = createKeptEntries()
  const oldCopies = createOldCopies()
  const readPhotos = unlessChanged(['stickers'], diaryService.getStickers)
  const readStamps = unlessChanged(['diary_entries'], diaryService.getStamps)

  /** What the key at hand has opened. */
  let known: readonly DiaryEntryView[] = []
  /** Whether the rows are those of this visit, and of an open diary. */
  let isRead = false
  let openId: string | null = null
  let loads = 0
  let locking: Promise<void> | null = null
  /** Ends with the last change of the diary's protection. */
  let protecting: Promise<unknown> = Promise.resolve()

  const rows = createRowStore<DiaryRows>({
    tables: ['diary_entries', 'diary_vault', 'stickers'],
    read,
    empty: nothing,
  })
  const sealing = createSealing({
    // In turn with what is typed: neither finds the row changed under its hands.
    encrypt: () =>
      rows.change(
        (shown) => shown,
        () => diaryService.encryptAll(),
      ),
    readAgain: rows.reload,
  })
  const autosave = createAutosave<EntryEdit>({
    write,
    onFailed: () =>
      toastSink()?.('Could not save the entry. Your words are kept, and Pellmora tries again.', 'error'),
    quietMs: 700,
  })

  const rowOf = (id: string, edit: EntryEdit | undefined): DiaryEntryView | undefined =>
    rows.rows().entries.find((entry) => entry.id === id) ?? (edit && isWhole(edit) ? edit : undefined)

  /** With everything that was typed. */
  function entryNow(id: string, edit = autosave.pending(id)): DiaryEntryView | undefined {
    const row = rowOf(id, edit)
    return row && withEdit(row, edit)
  }

  function readText(): string {
    return (openId !== null && entryNow(openId)?.content) || ''
  }
  /** The open entry's editor takes what stands there now. */
  const tellEditor = (): void => setState({ text: { read: readText } })

  function show(): void {
    const isShown = isRead && getState().isOpen
    const edit = openId === null ? undefined : autosave.pending(openId)
    const row = isShown && openId !== null ? rowOf(openId, edit) : undefined
    setState({
      ...(isShown ? rows.rows() : nothing),
      loaded: isShown,
      entry: row ? withFields(row, edit ?? {}) : null,
      status: autosave.state.getState().status,
    })
  }
  rows.state.subscribe((now, before) => {
    if (now.error && now.error !== before.error)
      toastSink()?.('Could not read your diary. Open it again to retry.', 'error')
    const [row, last] = [now, before].map(({ rows }) => rows.entries.find(({ id }) => id === openId))
    // What is typed here waits until its row has it: any other change comes from elsewhere.
    if (row && row.content !== last?.content && !isTyped(autosave.pending(row.id))) tellEditor()
    show()
  })
  autosave.state.subscribe(show)

  /** What is not on disk yet stays on the page, also where another PC has deleted the entry under the typing. */
  function withTyped(read: readonly DiaryEntryView[]): readonly DiaryEntryView[] {
    if (autosave.waiting.size === 0) return read
    const entries = new Map(read.map((entry) => [entry.id, entry]))
    for (const [id, edit] of autosave.waiting) {
      const row = entries.get(id) ?? known.find((entry) => entry.id === id) ?? (isWhole(edit) && edit)
      if (row) entries.set(id, withFields(row, edit))
    }
    return [...entries.values()].sort(newestFirst)
  }

  async function read(showFirst: (first: DiaryRows) => void): Promise<DiaryRows> {
    // A new key counts once its vault is on disk.
    await protecting
    const before = getVaultKey()
    // Each would keep the next one waiting for a frame.
    const [vault, photos, stamps] = await Promise.all([diaryService.getVault(), readPhotos(), readStamps()])
    if (before !== getVaultKey()) return read(showFirst)
    if (!(await mayShow(vault))) return nothing

    const key = getVaultKey()
    for (const entry of await kept.take()) autosave.edit(entry.id, entry)
    const showNewest = (newest: readonly DiaryEntryView[]) => {
      if (key !== getVaultKey()) return
      isRead = true
      showFirst({ entries: withTyped(newest), photos })
    }
    const entries = await diaryService.getAll(known, showNewest, stamps)
    if (key !== getVaultKey()) return read(showFirst)
    if (vault && entries.some(({ encrypted }) => !encrypted)) void sealing.begin()
    known = withTyped(entries)
    isRead = true
    return { entries: known, photos }
  }

  /** The diary opens and locks with the vault that is on disk: another one than that of the held key locks it. */
  async function mayShow(vault: DiaryVault | null): Promise<boolean> {
    if (vaultFingerprint(vault) !== currentVaultFingerprint()) {
      const isSurprise = getVaultKey() !== null || autosave.waiting.size > 0
      const notice = isSurprise ? new VaultChangedError().message : getState().notice
      await lock({ keyGoes: true, notice: vault ? notice : '' })
    }
    const isOpen = !vault || isVaultUnlocked()
    setState({ vault, isOpen })
    return isOpen
  }

  /** What is not on disk is kept, sealed, for the next time the diary is open. */
  async function lock({
    keyGoes,
    notice,
  }: {
    readonly keyGoes: boolean
    readonly notice: string
  }): Promise<void> {
    while (autosave.waiting.size > 0)
      await Promise.allSettled(
        autosave.take().map(async ([id, edit]) => {
          const entry = entryNow(id, edit)
          if (entry) await kept.keep(entry, { keyGoes })
        }),
      )
    lockVault()
    known = []
    isRead = false
    openId = null
    setState({ isOpen: false, notice })
    show()
  }

  const saveEntry = (entry: DiaryEntryView, changed: Partial<DiaryEntryView> = entry): Promise<unknown> =>
    rows.change(withEntry({ ...entry, word_count: countWords(entry.content) }), () =>
      diaryService.save(entry, { vault: Boolean(getState().vault), changed }),
    )

  async function write(id: string, edit: EntryEdit): Promise<void> {
    const entry = entryNow(id, edit)
    if (!entry) throw new Error('The entry is not there')
    try {
      const { body, ...fields } = edit
      await saveEntry(entry, body ? { ...fields, content: entry.content } : fields)
      kept.forget(id)
    } catch (error) {
      if (codeOf(error) === DIARY_LOCKED_ENTRY) return moveWords(entry)
      if (!(error instanceof VaultChangedError)) throw error
      // Reading locks the diary, which keeps the words.
      await rows.reload()
      if (autosave.pending(id)) throw error
    }
  }

  /** Another PC's text, which cannot be opened here, has taken the entry's place: the words get an entry of their own. */
  async function moveWords(entry: DiaryEntryView): Promise<void> {
    const id = newId()
    const moved = { ...(entryNow(entry.id) ?? entry), id }
    if (openId === entry.id) {
      openId = id
      setState({ caretIn: id })
    }
    autosave.edit(id, moved)
    autosave.take([entry.id])
    await rows.reload()
    toastSink()?.('This entry was replaced on another device. Your words are in a new one.', 'info')
  }

  function editEntry(edit: EntryEdit): void {
    const { entry } = getState()
    if (entry && !entry.locked) autosave.edit(entry.id, edit)
  }

  const patchEntry = (change: Partial<DiaryEntryView>): void =>
    editEntry(change.content === undefined ? change : { ...change, body: undefined })

  async function loadDiary(): Promise<void> {
    loads += 1
    await rows.reload()
    show()
    await autosave.flush()
    await sealing.over()
    const { vault, isOpen } = getState()
    if (vault && isOpen) await oldCopies.seal(vault)
  }

  async function saveAndLock(): Promise<void> {
    if (isVaultUnlocked()) await saveLastWords()
    await autosave.flush()
    if (getState().vault && isVaultUnlocked()) await lock({ keyGoes: false, notice: '' })
  }

  /** Locks in every case; what a full disk refuses is kept sealed. A second sign to lock must not overtake the last words. */
  const lockDiary = (): Promise<void> =>
    (locking ??= saveAndLock().finally(() => {
      locking = null
    }))

  /** `isUnasked`: the entry goes for being empty, and stays when somebody has come back to it before its turn. */
  const remove = (id: string, isUnasked = false): Promise<unknown> =>
    autosave.removing([id], () =>
      rows.change(withoutRows('entries', [id]), async (saved) => {
        const row = saved.entries.find((entry) => entry.id === id)
        const isWanted = openId === id || autosave.pending(id) || (row && !isPristineEntry(row))
        if (isUnasked && isWanted) throw new Error('The entry is no longer empty')
        await diaryService.delete(id, isUnasked)
      }),
    )

  /** An entry that was opened and left as it was goes again. */
  async function openEntry(id: string, { toWrite = false } = {}): Promise<void> {
    const left = openId !== null && openId !== id && entryNow(openId)
    openId = id
    setState({ caretIn: toWrite ? id : null })
    tellEditor()
    show()
    if (left && isPristineEntry(left)) await remove(left.id, true).catch(() => undefined)
    else void autosave.flush()
  }

  /** The newest entry of the day, or the one that is named. */
  async function openDay(day: string, entryId?: string): Promise<boolean> {
    const find = () =>
      getState().entries.find(({ id, entry_date }) => (entryId ? id === entryId : entry_date === day))
    if (!find()) await rows.reload()
    const found = find()
    if (!found) return startEntry('free', day)
    await openEntry(found.id)
    return true
  }

  async function startEntry(
    type: DiaryEntryType,
    day = type === 'evening' ? livedDay() : dayKey(),
  ): Promise<boolean> {
    const now = new Date().toISOString()
    const entry = toEntryView(
      { id: newId(), created_at: now, updated_at: now, entry_date: day, entry_type: type },
      { content: entryTemplates[type], prompt: type === 'prompt' ? promptOfDay(day) : '' },
    )
    const left = openId
    try {
      // Open before it is on the disk: whoever asks for an entry is about to type.
      await Promise.all([saveEntry(entry), openEntry(entry.id, { toWrite: true })])
      return true
    } catch (error) {
      const typed = autosave.pending(entry.id)
      if (typed) {
        autosave.edit(entry.id, { ...entry, ...typed })
        return true
      }
      if (left !== null && openId === entry.id) await openEntry(left)
      if (error instanceof VaultChangedError) await rows.reload()
      else toastSink()?.('Could not start an entry. Please try again.', 'error')
      return false
    }
  }

  async function deleteEntry({ id }: DiaryEntryView): Promise<void> {
    try {
      await remove(id)
      toastSink()?.('Entry deleted.', 'info')
    } catch (error) {
      const words = codeOf(error) === DIARY_LOCKED_ENTRY && error instanceof Error ? error.message : ''
      toastSink()?.(words || 'Could not delete the entry.', 'error')
    }
  }

  async function settle(): Promise<void> {
    if (!(await autosave.flush())) throw new Error('The last words are not saved yet')
  }

  /** Changes the protection once every word is on disk; nothing is read or written meanwhile. */
  async function changeProtection<T>(change: () => Promise<T>): Promise<T> {
    await settle()
    const changing = rows.change((shown) => shown, change)
    protecting = changing.then(
      () => (known = []),
      () => undefined,
    )
    return changing
  }

  /** The screen is left: the diary stays open, the entry does not. */
  async function leave(): Promise<void> {
    const seen = loads
    // Others may write until the next visit: an old text must not be opened then.
    if (!(await autosave.flush()) || seen !== loads) return
    isRead = false
    openId = null
    show()
  }

  return {
    state,
    ...createProtection({ state, loadDiary, changeProtection }),
    changeProtection,
    loadDiary,
    lockDiary,
    flushSave: autosave.flush,
    patchEntry,
    typeBody: (body: () => string) => editEntry({ body }),
    openEntry,
    openDay,
    startEntry,
    /** The whole diary, not just its last pages, with what the disk has not taken yet. */
    async readAll(): Promise<readonly DiaryEntryView[]> {
      await rows.reload()
      return getState().entries.map((entry) => withEdit(entry, autosave.pending(entry.id)))
    },
    deleteEntry,
    leave,

    /** Keeps up with what others write while the screen is there. */
    open(): () => void {
      const close = rows.open()
      void loadDiary()
      return () => {
        close()
        void leave()
      }
    },

    /** For text that does not come from the editor. */
    changeBody(change: (content: string) => string): void {
      patchEntry({ content: change(readText()) })
      tellEditor()
    },
  }
}

export type DiaryStore = ReturnType<typeof createDiaryStore>

/** One for the page: words that could not be saved outlive a visit to another screen. */
export const diaryStore = createDiaryStore()
if (typeof window !== 'undefined')
  watchLock({ ...diaryStore, quietMinutes: () => diaryStore.state.getState().vault?.auto_lock_min || 5 })
