import {
  createContext,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
  type ReactNode,
} from 'react'
import type { SettingsPayload } from '@bridge/status.ts'
import {
  onSyncSettings,
  onSyncStatus,
  readStored,
  stampAfter,
  syncApi,
  writeStored,
} from '@/platform/index.ts'
import { setCueSettings } from '@/sound/cues.ts'
import { defaultTrackRef, type UserTrack } from '@/sound/music.ts'
import { useLatest } from '@/ui/page/useLatest.ts'
import { keepTrack, openTracks, settingsText } from './ownTracks.ts'
import {
  defaultSettings,
  loadSettings,
  mergeCloudSettings,
  settingsForCloud,
  type AppSettings,
} from './settings.ts'

/** Whole top-level values: a caller that changes one member of a section passes the section. */
type SettingsChange = Partial<AppSettings> | ((current: AppSettings) => Partial<AppSettings>)

export type SettingsValue = {
  readonly settings: AppSettings
  /** Pass a function when the change builds on the current value and another change may be under way. */
  readonly updateSettings: (change: SettingsChange) => void
  readonly resetSettings: (keys: readonly (keyof AppSettings)[]) => void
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

/** `edits` counts the changes made by the user: those are pushed, the ones that came from the cloud are not. */
type State = { readonly settings: AppSettings; readonly edits: number }

const stampKey = 'app-settings-at'

export function SettingsProvider({ children }: { readonly children: ReactNode }) {
  const [state, setState] = useState<State>(() => ({ settings: loadSettings(), edits: 0 }))
  const { settings, edits } = state
  const pushedEdits = useRef(0)

  useEffect(() => {
    setCueSettings(settings)
    if (!writeStored('app-settings', settingsText(settings)))
      console.error('The settings could not be stored.')
    window.dispatchEvent(new Event('pellmora:settings'))
    if (edits === pushedEdits.current) return
    pushedEdits.current = edits
    const stamp = stampAfter(readStored(stampKey) ?? '')
    writeStored(stampKey, stamp)
    void syncApi.pushSettings(settingsForCloud(settings), stamp)
  }, [settings, edits])

  useCloudSettings(settings, setState)

  useEffect(() => {
    void openTracks(loadSettings().playlist).then((opened) => {
      if (opened.size === 0) return
      setState((current) => ({
        ...current,
        settings: withPlaylist(
          current.settings,
          current.settings.playlist.flatMap((track) => {
            const found = opened.get(track.id)
            return found === undefined ? [track] : (found ?? [])
          }),
        ),
      }))
    })
  }, [])

  const edit = useCallback((change: (current: AppSettings) => AppSettings) => {
    setState((current) => ({ settings: change(current.settings), edits: current.edits + 1 }))
  }, [])

  const value = useMemo<SettingsValue>(
    () => ({
      settings,
      updateSettings: (change) =>
        edit((current) => ({ ...current, ...(typeof change === 'function' ? change(current) : change) })),
      resetSettings: (keys) =>
        edit((current) => ({
          ...current,
          ...structuredClone(Object.fromEntries(keys.map((key) => [key, defaultSettings[key]]))),
        })),
      async addTrack(track) {
        try {
          const kept = await keepTrack(track)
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
    [settings, edit],
  )

  return <settingsContext.Provider value={value}>{children}</settingsContext.Provider>
}

/** A chosen track that has left the playlist gives way to the default one. */
function withPlaylist(settings: AppSettings, playlist: readonly UserTrack[]): AppSettings {
  const { currentTrack } = settings
  const gone =
    settings.playlist.some(({ id }) => id === currentTrack.id) &&
    !playlist.some(({ id }) => id === currentTrack.id)
  return { ...settings, playlist, currentTrack: gone ? defaultTrackRef() : currentTrack }
}

function useCloudSettings(
  settings: AppSettings,
  setState: (change: (current: State) => State) => void,
): void {
  const latest = useLatest(settings)

  useEffect(() => {
    let mounted = true
    const apply = (payload: SettingsPayload | null) => {
      if (!mounted || !payload?.data || !payload.updatedAt) return
      if (payload.updatedAt <= (readStored(stampKey) ?? '')) return
      writeStored(stampKey, payload.updatedAt)
      setState((current) => ({ ...current, settings: mergeCloudSettings(current.settings, payload.data) }))
    }
    void syncApi.getSettings().then(apply)
    const stopSettings = onSyncSettings(apply)

    // Settings changed while signed out reach the cloud with the stamp of their change.
    let pushed = false
    const stopStatus = onSyncStatus((status) => {
      const stamp = readStored(stampKey)
      if (pushed || status.state === 'off' || !stamp) return
      pushed = true
      void syncApi.pushSettings(settingsForCloud(latest.current), stamp)
    })
    return () => {
      mounted = false
      stopSettings()
      stopStatus()
    }
  }, [setState, latest])
}
