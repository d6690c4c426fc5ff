import { useState } from 'react'
import { refusalText } from '@/platform/refusal.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'

/** One check or change at a time that can fail in words. `work` answers what went wrong, or nothing. */
export function useAttempt() {
  const { run, isBusy } = useInFlight()
  const [error, setError] = useState('')
  const attempt = (work: () => Promise<string | undefined> | string | undefined) =>
    run(async () => {
      try {
        setError((await work()) ?? '')
      } catch (failure) {
        setError(refusalText(failure, 'That did not work. Nothing was changed. Try again.'))
      }
    })
  return { attempt, busy: isBusy(), error, clearError: () => setError('') }
}
