import { setTimeout as pause } from 'node:timers/promises'

/** Tries until the check holds. A busy machine takes seconds for what a free one does at once. */
export async function eventually<Answer>(check: () => Answer | Promise<Answer>): Promise<Answer> {
  const end = Date.now() + 30_000
  for (;;)
    try {
      return await check()
    } catch (error) {
      if (Date.now() > end) throw error
      await pause(50)
    }
}
