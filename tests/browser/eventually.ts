import { setTimeout as pause } from 'node:timers/promises'

/** Milliseconds that a test waits for anything. A busy machine takes many seconds for what a free one does at once. */
export const patience = 60_000

/** Tries until the check holds. */
export async function eventually<Answer>(check: () => Answer | Promise<Answer>): Promise<Answer> {
  const end = Date.now() + patience
  for (;;)
    try {
      return await check()
    } catch (error) {
      if (Date.now() > end) throw error
      await pause(50)
    }
}
