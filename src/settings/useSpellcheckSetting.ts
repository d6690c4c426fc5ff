import { useSyncExternalStore } from 'react'
import { isRecord, readStoredJson } from '@/platform/index.ts'

export function readSpellcheckSetting(): boolean {
  const settings = readStoredJson('app-settings')
  return isRecord(settings) && isRecord(settings.writing) && settings.writing.spellcheck === true
}

/** The storage event comes from other windows, the settings event from this one. */
function subscribe(listener: () => void): () => void {
  window.addEventListener('storage', listener)
  window.addEventListener('pellmora:settings', listener)
  return () => {
    window.removeEventListener('storage', listener)
    window.removeEventListener('pellmora:settings', listener)
  }
}

/** Also works in windows without a settings provider. */
export const useSpellcheckSetting = (): boolean => useSyncExternalStore(subscribe, readSpellcheckSetting)
