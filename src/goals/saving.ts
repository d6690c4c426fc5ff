import { toastSink } from '@/ui/toasts/toastSink.ts'

/** For stores: what was shown has been put back. */
export function tellNotSaved(error: unknown): void {
  console.error('A change of a goal was not saved:', error)
  toastSink()?.('Could not save that. Please try again.', 'error')
}
