import { applyCalendarPrefs } from '@/dates/dates.ts'
import { createContext, useCallback, useContext, useEffect, useMemo, useState, type ReactNode } from 'react'
import { decisionsOf } from '@bridge/groveRules.ts'
import { isSameValue } from '@bridge/joinCopies.ts'
import type { SettingsPayload } from '@bridge/status.ts'
import { onSyncApplied, onSyncSettings, stampAfter, syncApi, writeStored } from '@/platform/index.ts'
import { setCueSettings } from '@/sound/cues.ts'
import { defaultTrackRef, type UserTrack } from '@/sound/tracks.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { keepTrack, openTracks, storedTrack } from './ownTracks.ts'
import {
  defaultSettings,
  mergeCloudSettings,
  settingsForCloud,
  settingsValue,
  soundSettings,
  type AppSettings,
} from './settings.ts'

/** Whole top-level values: a caller that changes one member of a section passes the section. */
type SettingsChange = Partial<AppSettings> | ((current: AppSettings) => Partial<AppSettings>)

export type SettingsValue = {
  readonly settings: AppSettings
  /** Pass a function when the change builds on the current value and another change may be under way. */
  readonly updateSettings: (change: SettingsChange) => void
  /** Puts preferences back as they are in `from`, the defaults unless it is given. */
  readonly resetSettings: (keys: readonly (keyof AppSettings)[], from?: AppSettings) => void
  /** False when the file could not be kept on this PC; the track is then not added. */
  readonly addTrack: (track: UserTrack) => Promise<boolean>
  readonly removeTrack: (id: string) => void
}

export const settingsContext = createContext<SettingsValue | null>(null)

/** For screens of the main window. The mini and capture windows have no provider; they read the stored text. */
export function useSettings(): SettingsValue {
  const value = useContext(settingsContext)
  if (!value) throw new Error('useSettings needs a SettingsProvider around it')
  return value
}

/** Of the last change by the user, here or in the cloud. */
const changedAt = storedValue<string>({
  key: 'app-settings-at',
  fallback: '',
  parse: String,
  plainText: true,
})

const payload = (): SettingsPayload => ({
  data: settingsForCloud(settingsValue.get()),
  updatedAt: changedAt.get(),
})

function edit(change: (current: AppSettings) => AppSettings): void {
  const before = payload()
  const kept = settingsValue.set((current) => {
    const next = change(current)
    return { ...next, playlist: next.playlist.map(storedTrack) }
  })
  const { data } = payload()
  // What belongs to this PC alone is no change for the account.
  if (!kept || isSameValue(data, before.data)) return
  changedAt.set(stampAfter)
  void syncApi.pushSettings(data, changedAt.get(), before)
}

/** Sound cues and quiet hours read the stored text without this provider, so it has to be there, in its newest form. */
const writeNewestForm = () => void writeStored(settingsValue.key, JSON.stringify(settingsValue.get()))

export function SettingsProvider({ children }: { readonly children: ReactNode }) {
  useState(writeNewestForm)
  const [stored] = useStored(settingsValue)
  const [playlist, openTrack] = useOpenPlaylist(stored.playlist)
  const settings = useMemo(() => ({ ...stored, playlist }), [stored, playlist])

  // While drawing: what the screens below say of days and times follows it at once.
  applyCalendarPrefs(settings.general)

  useEffect(() => {
    setCueSettings(settings)
    window.dispatchEvent(new Event('pellmora:settings'))
  }, [settings])

  // Every text field goes by the root element, unless it says something else.
  useEffect(() => {
    document.documentElement.spellcheck = settings.writing.spellcheck
  }, [settings.writing.spellcheck])

  useEffect(followCloud, [])

  const value = useMemo<SettingsValue>(
    () => ({
      settings,
      updateSettings: (change) =>
        edit((current) => ({ ...current, ...(typeof change === 'function' ? change(current) : change) })),
      resetSettings: (keys, from = defaultSettings) =>
        edit((current) => {
          const next = { ...current, ...Object.fromEntries(keys.map((key) => [key, from[key]])) }
          return { ...next, grove: { ...next.grove, ...decisionsOf(current.grove) } }
        }),
      async addTrack(track) {
        try {
          const kept = await keepTrack(track)
          openTrack(kept)
          edit((current) => ({ ...current, playlist: [...current.playlist, kept] }))
          return true
        } catch (error) {
          console.error('The music file could not be kept:', error)
          return false
        }
      },
      removeTrack: (id) =>
        edit((current) =>
          withPlaylist(
            current,
            current.playlist.filter((track) => track.id !== id),
          ),
        ),
    }),
    [settings, openTrack],
  )

  return <settingsContext.Provider value={value}>{children}</settingsContext.Provider>
}

/** The user's own music with addresses that play; they last as long as this page. */
function useOpenPlaylist(
  stored: readonly UserTrack[],
): readonly [readonly UserTrack[], (track: UserTrack) => void] {
  const [addresses, setAddresses] = useState<ReadonlyMap<string, string | null>>(new Map())

  useEffect(() => {
    void openTracks(settingsValue.get().playlist).then((opened) => {
      if (opened.size === 0) return
      setAddresses((known) => new Map([...known, ...opened]))
      settingsValue.set((current) =>
        withPlaylist(
          current,
          current.playlist
            .filter((track) => opened.get(track.id) !== null)
            .map((track) => storedTrack({ ...track, src: opened.get(track.id) ?? track.src })),
        ),
      )
    })
  }, [])

  const open = useCallback(
    ({ id, src }: UserTrack) => setAddresses((known) => new Map([...known, [id, src]])),
    [],
  )
  const playlist = useMemo(
    () => stored.map((track) => ({ ...track, src: addresses.get(track.id) ?? track.src })),
    [stored, addresses],
  )
  return [playlist, open]
}

/** A chosen track that has left the playlist gives way to the default one. */
function withPlaylist(settings: AppSettings, playlist: readonly UserTrack[]): AppSettings {
  const { currentTrack } = settings
  const gone =
    settings.playlist.some(({ id }) => id === currentTrack.id) &&
    !playlist.some(({ id }) => id === currentTrack.id)
  return { ...settings, playlist, currentTrack: gone ? defaultTrackRef() : currentTrack }
}

function followCloud(): () => void {
  let following = true
  const apply = (told: SettingsPayload | null) => {
    if (!following || !told?.data || !told.updatedAt || told.updatedAt <= changedAt.get()) return
    const taken = settingsValue.set((current) => soundSettings(mergeCloudSettings(current, told.data)))
    if (taken) changedAt.set(told.updatedAt)
  }
  void syncApi.tellDefault('settings', settingsForCloud(defaultSettings))
  // The main process has not heard of those that a backup has brought.
  if (changedAt.get()) void syncApi.pushSettings(payload().data, changedAt.get())
  void syncApi.getSettings().then(apply)
  const stopSettings = onSyncSettings(apply)
  // The user's data has left this PC. Their settings must not reach the next account; what belongs to the PC stays.
  const stopApplied = onSyncApplied((tables) => {
    if (!tables.includes('*')) return
    changedAt.set('')
    settingsValue.set((current) => mergeCloudSettings(current, defaultSettings))
  })
  return () => {
    following = false
    stopSettings()
    stopApplied()
  }
}
