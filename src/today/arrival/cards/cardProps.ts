import type { InFlight } from '@/ui/dialogs/useInFlight.ts'

export type ArrivalCardProps = {
  /** Nothing that is confirmed may change anything. */
  readonly preview: boolean
  /** The screen stays for as long as something is being saved. */
  readonly saving: InFlight
  /** What the user has written. The screen asks before it goes with that. */
  readonly words: string
  readonly onWords: (words: string) => void
  readonly onClose: () => void
  /** Puts the screen away and opens another. */
  readonly leaveFor: (route: string, state?: object) => void
}
