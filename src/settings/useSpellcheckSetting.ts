import { useStored } from '@/store/storedValue.ts'
import { settingsValue } from './settings.ts'

/** Also works in windows without a settings provider. */
export const useSpellcheckSetting = (): boolean => useStored(settingsValue)[0].writing.spellcheck === true
