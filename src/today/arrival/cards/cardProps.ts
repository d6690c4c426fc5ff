export type ArrivalCardProps = {
  /** Nothing that is confirmed may change anything. */
  readonly preview: boolean
  readonly onClose: () => void
  /** Puts the screen away and opens another. */
  readonly leaveFor: (route: string, state?: object) => void
}
