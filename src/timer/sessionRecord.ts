import { isRecord } from '@/platform/pageStorage.ts'
import { listOf } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { focusSessionLog, type SessionToRecord } from './focusSessionService.ts'

const waiting = storedValue<readonly SessionToRecord[] | null>({
  key: 'focus_unsaved_sessions',
  personal: true,
  fallback: null,
  parse: listOf((entry): entry is SessionToRecord => isRecord(entry)),
})

/** Writes a finished session. One that the database refuses now waits in page storage for `recordWaiting`. */
export async function recordSession(session: SessionToRecord & { readonly id: string }): Promise<void> {
  try {
    await focusSessionLog.record(session)
  } catch (error) {
    console.error('Focus session not written:', error)
    const kept = waiting.set((sessions) => [...(sessions ?? []), session])
    toastSink()?.(
      kept
        ? 'Your session could not be saved yet. Pellmora keeps it and tries again.'
        : 'Your session could not be saved.',
      'error',
    )
  }
}

let isTrying = false

/** Tries again what could not be written before. */
export async function recordWaiting(): Promise<void> {
  if (isTrying || !waiting.get()) return
  isTrying = true
  try {
    for (const session of waiting.get() ?? []) {
      await focusSessionLog.record(session)
      waiting.set((sessions) => {
        const left = sessions?.filter((entry) => entry.id !== session.id) ?? []
        return left.length > 0 ? left : null
      })
    }
  } catch {
    // The next turn comes in a minute.
  } finally {
    isTrying = false
  }
}
