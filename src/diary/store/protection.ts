import type { DiaryVault } from '../vaultRowService.ts'
import { countLabel } from '@/dates/dates.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { diaryService } from '../diaryService.ts'
import { forgetWrongPins, tryPin } from '../lock/wrongPins.ts'
import { createVault, lockVault, recoverVault, rewrapVaultPin, unlockVault } from '../vaultCrypto.ts'

export type Lock = {
  /** Undefined until it has been read. */
  readonly vault: DiaryVault | null | undefined
  /** Why the diary was locked, when the user did not do it. */
  readonly notice: string
}

type Diary = {
  readonly state: {
    readonly getState: () => Lock
    readonly setState: (change: Partial<Lock>) => void
  }
  readonly loadDiary: () => Promise<void>
  /** Rejects unless every word is on disk: what still waits could not be opened with another key. */
  readonly changeProtection: <T>(change: () => Promise<T>) => Promise<T>
}

/** PIN, recovery code and protection. A rejection means that nothing was changed. */
export function createProtection({ state, loadDiary, changeProtection }: Diary) {
  const { getState, setState } = state

  return {
    async unlock(pin: string): Promise<boolean> {
      const { vault } = getState()
      if (!vault || !(await tryPin(() => unlockVault(vault, pin)))) return false
      setState({ notice: '' })
      await loadDiary()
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
      forgetWrongPins()
      setState({ notice: '' })
      await loadDiary()
      toastSink()?.('PIN reset. Welcome back.', 'success')
      return true
    },

    /** Answers the recovery code. */
    async protectDiary(pin: string): Promise<string> {
      const { recoveryCode, count } = await changeProtection(async () => {
        const { record, recoveryCode } = await createVault(pin)
        try {
          const count = await diaryService.encryptAll({ ...record, auto_lock_min: 5 })
          setState({ vault: { ...record, id: 'vault', auto_lock_min: 5 } })
          return { recoveryCode, count }
        } catch (error) {
          lockVault()
          throw error
        }
      })
      // From here on the code must reach the user, whatever else fails.
      await loadDiary()
      toastSink()?.(`Diary protected. ${countLabel(count, 'entry', 'entries')} encrypted.`, 'success')
      return recoveryCode
    },

    async turnOffProtection(): Promise<void> {
      await changeProtection(async () => {
        await diaryService.decryptAll()
        lockVault()
        setState({ vault: null })
      })
      await loadDiary()
      toastSink()?.('Protection is off. Entries are stored without encryption.', 'info')
    },

    async changePin(pin: string): Promise<void> {
      await diaryService.updateVault(await rewrapVaultPin(pin))
      await loadDiary()
    },

    async setAutoLock(minutes: number): Promise<void> {
      await diaryService.updateVault({ auto_lock_min: minutes })
      await loadDiary()
    },
  }
}
