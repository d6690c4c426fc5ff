import type { StoreApi } from 'zustand/vanilla'
import { countLabel } from '@/dates/dates.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { diaryService } from '../diaryService.ts'
import { createVault, lockVault, recoverVault, rewrapVaultPin, unlockVault } from '../vaultCrypto.ts'
import type { DiaryDeskState } from './diaryDesk.ts'

type Desk = {
  readonly state: StoreApi<DiaryDeskState>
  readonly loadDiary: () => Promise<void>
  /** Rejects unless every word is on disk: what still waits could not be opened with another key. */
  readonly settle: () => Promise<void>
  /** All entries have been rewritten. */
  readonly onRewritten: () => void
}

/** PIN, recovery code and protection. A rejection means that nothing was changed. */
export function createProtection({ state, loadDiary, settle, onRewritten }: Desk) {
  const { getState, setState } = state

  /** The change is on disk by now: a list that cannot be read is no failure of it. */
  const reload = () =>
    loadDiary().catch(() => toastSink()?.('Could not read your diary. Open it again to retry.', 'error'))

  async function opened(): Promise<void> {
    setState({ notice: '' })
    await reload()
  }

  return {
    async unlock(pin: string): Promise<boolean> {
      const { vault } = getState()
      if (!vault || !(await unlockVault(vault, pin))) return false
      await opened()
      return true
    },

    async recover(code: string, newPin: string): Promise<boolean> {
      const { vault } = getState()
      const wrapped = vault && (await recoverVault(vault, code, newPin))
      if (!wrapped) return false
      try {
        await diaryService.updateVault(wrapped)
      } catch (error) {
        lockVault()
        throw error
      }
      await opened()
      toastSink()?.('PIN reset. Welcome back.', 'success')
      return true
    },

    /** Answers the recovery code. */
    async protectDiary(pin: string): Promise<string> {
      await settle()
      const { record, recoveryCode } = await createVault(pin)
      let count: number
      try {
        count = await diaryService.encryptAll({ ...record, auto_lock_min: 5 })
      } catch (error) {
        lockVault()
        await loadDiary().catch(() => undefined)
        throw error
      }
      onRewritten()
      // From here on the code must reach the user, whatever else fails.
      setState({ vault: { ...record, id: 'vault', auto_lock_min: 5 }, isOpen: true })
      await reload()
      toastSink()?.(`Diary protected. ${countLabel(count, 'entry', 'entries')} encrypted.`, 'success')
      return recoveryCode
    },

    async turnOffProtection(): Promise<void> {
      await settle()
      await diaryService.decryptAll()
      lockVault()
      onRewritten()
      setState({ vault: null, isOpen: true })
      await reload()
      toastSink()?.('Protection is off. Entries are stored without encryption.', 'info')
    },

    async changePin(pin: string): Promise<void> {
      await diaryService.updateVault(await rewrapVaultPin(pin))
      await reload()
    },

    async setAutoLock(minutes: number): Promise<void> {
      await diaryService.updateVault({ auto_lock_min: minutes })
      await reload()
    },
  }
}
