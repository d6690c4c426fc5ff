import type { Loss } from '@bridge/status.ts'
import type { Confirm, ConfirmAlternative, ConfirmOptions } from '@/ui/dialogs/confirm.tsx'

/** For each thing that a removal may lose, the question that says so. It answers whether the person gives it up. */
type LossQuestions = Readonly<Partial<Record<Loss, () => Promise<boolean>>>>

export const loseOldCopies: ConfirmOptions = {
  title: 'Older copies are removed too',
  body: 'Next to the database lies a copy of your data from before a restore, or a file that was damaged. No cloud holds it, and it would be lost.',
  tone: 'danger',
  confirmLabel: 'Remove anyway',
}

/**
 * Removes this PC's data. The main process refuses for each thing that would leave its last place, until the person has
 * given that one up. Null when they would rather keep it.
 */
export async function removeWithQuestions<Answer>(
  remove: (givenUp: readonly Loss[]) => Promise<Answer>,
  refusalOf: (answer: Answer) => string | undefined,
  questions: LossQuestions,
): Promise<{ readonly answer: Answer; readonly givenUp: readonly Loss[] } | null> {
  for (let givenUp: readonly Loss[] = []; ;) {
    const answer = await remove(givenUp)
    const loss = refusalOf(answer) as Loss
    const ask = givenUp.includes(loss) ? undefined : questions[loss]
    if (!ask) return { answer, givenUp }
    if (!(await ask())) return null
    givenUp = [...givenUp, loss]
  }
}

/** A question with a second answer beside "yes", one that removes something. */
export async function choose(
  confirm: Confirm,
  question: ConfirmOptions,
  label: string,
): Promise<'confirm' | 'alternative' | 'cancel'> {
  let isOther = false
  const alternative: ConfirmAlternative = { label, loses: true, onSelect: () => void (isOther = true) }
  if (await confirm({ ...question, alternative })) return 'confirm'
  return isOther ? 'alternative' : 'cancel'
}
