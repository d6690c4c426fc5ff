import { isRecord, readStoredJson, removeStored, writeStored } from '@/platform/pageStorage.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { focusSessionLog, type SessionToRecord } from './focusSessionService.ts'

const waitingKey = 'focus_unsaved_sessions'

function waiting(): readonly SessionToRecord[] {
  const list = readStoredJson(waitingKey)
  return Array.isArray(list) ? list.filter((entry): entry is SessionToRecord => isRecord(entry)) : []
}

function keepWaiting(sessions: readonly SessionToRecord[]): boolean {
  if (sessions.length > 0) return writeStored(waitingKey, JSON.stringify(sessions))
  removeStored(waitingKey)
  return true
}

/** Writes a finished session. One that the database refuses now waits in page storage for `recordWaiting`. */
export async function recordSession(session: SessionToRecord & { readonly id: string }): Promise<void> {
  try {
    await focusSessionLog.record(session)
  } catch (error) {
    console.error('Focus session not written:', error)
    const kept = keepWaiting([...waiting(), session])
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
  if (isTrying || waiting().length === 0) return
  isTrying = true
  try {
    for (const session of waiting()) {
      await focusSessionLog.record(session)
      keepWaiting(waiting().filter((entry) => entry.id !== session.id))
    }
  } catch {
    // The next turn comes in a minute.
  } finally {
    isTrying = false
  }
}
