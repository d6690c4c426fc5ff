import { errorsTold, toastSink } from './toastSink.ts'

/** Rejects, or answers exactly false, when nothing was saved. With false the user has been told, or is being asked. */
export type Save = () => unknown

/** Answers whether it was saved. Whoever knows more about a failure says so first. */
export async function savedOrTold(save: Save): Promise<boolean> {
  const toldBefore = errorsTold()
  try {
    return (await save()) !== false
  } catch {
    await new Promise((resolve) => setTimeout(resolve))
    if (errorsTold() === toldBefore) toastSink()?.('Could not save that. Please try again.', 'error')
    return false
  }
}
