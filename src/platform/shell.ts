import type {
  LaunchAtLogin,
  Notice,
  Recovery,
  StorageInfo,
  StoreTrouble,
  Unsubscribe,
} from '@bridge/appBridge.ts'
import type { MiniCommand, TimerSnapshot } from '@bridge/status.ts'
import { getBridge } from './bridge.ts'
import { quietHoursNow } from './quietHours.ts'

const notListening: Unsubscribe = () => {}
const noLaunchAtLogin: LaunchAtLogin = { supported: false, enabled: false }

const userAgent = typeof navigator === 'undefined' ? '' : navigator.userAgent
/** What the user calls the system of this PC. */
export const systemName = userAgent.includes('Windows')
  ? 'Windows'
  : userAgent.includes('Macintosh')
    ? 'macOS'
    : 'Linux'

const viewOfPage = (): string | null =>
  typeof window === 'undefined' ? null : new URLSearchParams(window.location.search).get('view')

export const isMiniView = (): boolean => viewOfPage() === 'mini'
export const isCaptureView = (): boolean => viewOfPage() === 'capture'

/** A desktop notice. Quiet hours hold it back unless it is forced; without the desktop shell nothing happens. */
export function notifyUser(notice: Notice & { readonly force?: boolean }): void {
  const bridge = getBridge()
  if (!bridge?.sendNotification) return
  if (notice.force !== true && quietHoursNow()) return
  // Nobody waits for a notice, so nobody could handle its rejection.
  void Promise.resolve(bridge.sendNotification(notice)).catch(() => {})
}

export const openDataFolder = async (): Promise<string | undefined> => getBridge()?.openDataFolder?.()
export const getStorageInfo = async (): Promise<StorageInfo | null> =>
  (await getBridge()?.getStorageInfo?.()) || null
export const getStoreTrouble = async (): Promise<StoreTrouble | null> =>
  (await getBridge()?.getStoreTrouble?.()) ?? null
export const recoverStore = async (anew: boolean): Promise<Recovery> =>
  (await getBridge()?.recoverStore?.(anew)) ?? { opened: false }
export const askAssistant = async (address: string): Promise<number | null> =>
  (await getBridge()?.askAssistant?.(address)) ?? null
export const getAppVersion = async (): Promise<string | null> =>
  (await getBridge()?.getAppVersion?.()) || null

export const getLaunchAtLogin = async (): Promise<LaunchAtLogin> =>
  (await getBridge()?.getLaunchAtLogin?.()) || noLaunchAtLogin
export const setLaunchAtLogin = async (wanted: boolean): Promise<LaunchAtLogin> =>
  (await getBridge()?.setLaunchAtLogin?.(Boolean(wanted))) || noLaunchAtLogin

export const toggleMiniMode = async (wanted: boolean, inPage = false): Promise<boolean> =>
  (await getBridge()?.toggleMiniMode?.(Boolean(wanted), inPage)) ?? false
export const desktopFloats = async (): Promise<boolean> => (await getBridge()?.getFloats?.()) ?? true
export const getMiniMode = async (): Promise<boolean> => (await getBridge()?.getMiniMode?.()) ?? false
export const onMiniModeChanged = (listener: (isMini: boolean) => void): Unsubscribe =>
  getBridge()?.onMiniModeChanged?.(listener) ?? notListening

export const publishTimerState = (snapshot: TimerSnapshot): void => getBridge()?.publishTimerState?.(snapshot)
export const getTimerState = async (): Promise<TimerSnapshot | null> =>
  (await getBridge()?.getTimerState?.()) ?? null
export const onTimerState = (listener: (snapshot: TimerSnapshot) => void): Unsubscribe =>
  getBridge()?.onTimerState?.(listener) ?? notListening

export const sendMiniCommand = (command: MiniCommand): void => getBridge()?.sendMiniCommand?.(command)
export const onMiniCommand = (listener: (command: MiniCommand) => void): Unsubscribe =>
  getBridge()?.onMiniCommand?.(listener) ?? notListening

const routeListeners = new Set<(route: string) => void>()

/** For what stands around the screens, where the router does not reach. */
export const openRoute = (route: string): void => routeListeners.forEach((listener) => listener(route))

/** Hears what `openRoute` and the main process want to be shown. */
export function onNavigate(listener: (route: string) => void): Unsubscribe {
  routeListeners.add(listener)
  const stop = getBridge()?.onNavigate?.(listener)
  return () => {
    routeListeners.delete(listener)
    stop?.()
  }
}
export const onAppHidden = (listener: () => void): Unsubscribe =>
  getBridge()?.onAppHidden?.(listener) ?? notListening

export const setCaptureHotkey = async (accelerator: string): Promise<boolean> =>
  (await getBridge()?.setCaptureHotkey?.(accelerator)) ?? false
export const getCaptureCommand = async (): Promise<string | null> =>
  (await getBridge()?.getCaptureCommand?.()) ?? null
export const closeCapture = (): void => getBridge()?.closeCapture?.()
export const onCaptureOpen = (listener: () => void): Unsubscribe =>
  getBridge()?.onCaptureOpen?.(listener) ?? notListening
