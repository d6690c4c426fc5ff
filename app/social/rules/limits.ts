import { ABOUT_LENGTH, AVATAR_IMAGE_LENGTH, NAME_LENGTH } from '@bridge/groveRules.ts'

export const LIMITS = {
  name: NAME_LENGTH,
  about: ABOUT_LENGTH,
  targetId: 80,
  avatarImage: AVATAR_IMAGE_LENGTH,
  /** Of a cleaned snapshot, written as JSON in UTF-8. */
  snapshotBytes: 8000,
  queueMax: 200,
  /** Failed tries after which a queued action is dropped. */
  queueTries: 8,
  inboxEventDays: 30,
  inboxEventsMax: 50,
} as const

/** Periods of Grove's cycles, while a window is visible and online and otherwise. */
export const INTERVALS = { active: 90_000, idle: 600_000 } as const
/** The least time between two snapshot uploads with the same fields. */
export const SNAPSHOT_EVERY_MS = 600_000
