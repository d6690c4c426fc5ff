import { isRecord } from '@/platform/index.ts'
import { appMetaStore } from '@/store/appMetaService.ts'

/** Extension id to true, for every extension that the user would use. */
export type ExtensionInterest = Readonly<Record<string, true>>
export type ExtensionSuggestion = { readonly text: string; readonly at: string }

export const extensionInterestStore = {
  async getInterest(): Promise<ExtensionInterest> {
    const stored = await appMetaStore.get('ext_interest')
    return isRecord(stored) ? (stored as ExtensionInterest) : {}
  },
  setInterest: (interest: ExtensionInterest): Promise<void> => appMetaStore.set('ext_interest', interest),

  /** Newest first. */
  async getSuggestions(): Promise<readonly ExtensionSuggestion[]> {
    const stored = await appMetaStore.get('ext_suggestions')
    return Array.isArray(stored) ? (stored as ExtensionSuggestion[]) : []
  },
  setSuggestions: (suggestions: readonly ExtensionSuggestion[]): Promise<void> =>
    appMetaStore.set('ext_suggestions', suggestions),
}
