/** Runs in every window before the page's own scripts and gives the page its `AppBridge`. */
import { authOperations } from '../../bridge/account.ts'
import { socialOperations, type AppBridge } from '../../bridge/appBridge.ts'
import { guardPage } from '../shell/pageGuard.ts'
import { takeBrowserKeys } from '../shell/pageKeys.ts'
import { openPagePort } from '../shell/pagePort.ts'

declare const testFlags: AppBridge['testFlags']

if (window === window.top && location.href !== 'about:blank') {
  const port = openPagePort()
  guardPage(port)
  // In a development run the browser's tools stay at hand.
  if (location.protocol === 'https:') takeBrowserKeys()
  const { request, post, listen } = port

  const group = <Name extends string>(prefix: string, operations: readonly Name[]) =>
    Object.fromEntries(
      operations.map((operation) => [
        operation,
        (payload?: unknown) => request(`${prefix}:${operation}`, payload),
      ]),
    ) as Record<Name, (payload?: unknown) => Promise<never>>
  const on =
    <Payload>(channel: string) =>
    (callback: (payload: Payload) => void) =>
      listen(channel, callback)
  const onSignal = (channel: string) => (callback: () => void) => listen(channel, () => callback())

  const bridge: AppBridge = {
    testFlags,
    dbQuery: (sql, params = []) => request('db-query', sql, params),
    dbBatch: (statements) => request('db-batch', statements),
    onDataChanged: on('db-changed'),
    invoke: (channel, payload) => request(channel, payload),

    toggleMiniMode: (wanted, inPage) => request('mini-mode-toggle', wanted, inPage),
    getFloats: () => request('get-floats'),
    onMiniModeChange: (callback) => void listen('mini-mode-change', callback),
    onMiniModeChanged: on('mini-mode-change'),
    getMiniMode: () => request('get-mini-mode'),
    minimizeApp: () => post('minimize-app'),
    toggleAlwaysOnTop: (onTop) => request('toggle-always-on-top', onTop),

    publishTimerState: (snapshot) => post('timer-state', snapshot),
    getTimerState: () => request('get-timer-state'),
    onTimerState: on('timer-state'),
    sendMiniCommand: (command) => post('mini-command', command),
    onMiniCommand: on('mini-command'),

    exportPdf: (document) => request('export-pdf', document),
    saveTextFile: (document) => request('save-text-file', document),
    backupData: (values) => request('data-backup', values),
    restoreData: (choice) => request('data-restore', choice),
    pageValuesTaken: () => request('page-values-taken'),

    readOldDiaries: () => request('read-old-diaries'),
    sealOldDiary: (sealed) => request('seal-old-diary', sealed),

    openDataFolder: () => request('open-data-folder'),
    getStorageInfo: () => request('get-storage-info'),
    getStoreTrouble: () => request('get-store-trouble'),
    recoverStore: (anew) => request('recover-store', anew),
    askAssistant: (address) => request('ask-assistant', address),
    getAppVersion: () => request('get-app-version'),
    getLaunchAtLogin: () => request('get-launch-at-login'),
    setLaunchAtLogin: (wanted) => request('set-launch-at-login', wanted),

    sendNotification: (notice) => request('show-notification', notice),
    onNavigate: on('navigate'),
    onAppHidden: onSignal('app-hidden'),
    setCaptureHotkey: (accelerator) => request('set-capture-hotkey', accelerator),
    getCaptureCommand: () => request('get-capture-command'),
    closeCapture: () => post('capture-close'),
    onCaptureOpen: onSignal('capture-open'),

    auth: {
      ...group('auth', authOperations),
      status: () => request('auth:status'),
      available: () => request('auth:available'),
      onChanged: on('auth:changed'),
    },
    social: {
      ...group('social', socialOperations),
      onStatus: on('social:status'),
      onChanged: on('social:changed'),
      onApplied: on('social:applied'),
    },
    sync: {
      status: () => request('sync:status'),
      now: () => request('sync:now'),
      decide: (choice, force) => request('sync:decide', choice, force),
      signOut: (choice) => request('sync:signOut', choice),
      setDiaryPassphrase: (passphrase) => request('sync:setDiaryPassphrase', passphrase),
      clearDiaryPassphrase: () => request('sync:clearDiaryPassphrase'),
      resetDiaryCloud: () => request('sync:resetDiaryCloud'),
      getVaultConflict: () => request('sync:getVaultConflict'),
      resolveVaultConflict: (choice) => request('sync:resolveVaultConflict', choice),
      pushSettings: (data, at, before) => request('sync:pushSettings', { data, at, before }),
      tellDefault: (name, value) => request('sync:tellDefault', { name, value }),
      getSettings: () => request('sync:getSettings'),
      deviceId: () => request('sync:deviceId'),
      onSettings: on('sync:settings'),
      onStatus: on('sync:status'),
      onApplied: on('sync:applied'),
      onNeedsDecision: on('sync:needsDecision'),
    },
  }
  Object.defineProperty(window, 'AppBridge', { value: Object.freeze(bridge), enumerable: true })
}
