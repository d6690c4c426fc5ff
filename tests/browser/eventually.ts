import { vi } from 'vitest'

/** Tries until the check holds. A busy machine takes seconds for what a free one does at once. */
export const eventually = <Answer>(check: () => Answer | Promise<Answer>): Promise<Answer> =>
  vi.waitFor(check, { timeout: 30_000, interval: 50 })
