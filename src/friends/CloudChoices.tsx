import { useState } from 'react'
import { Button, type ButtonProps } from '@/ui/controls/Button.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { Check } from '@/ui/icons/icons.tsx'
import type { Answer } from './groveStore.tsx'

export type CloudChoice = Pick<ButtonProps, 'variant' | 'disabled' | 'title' | 'aria-label'> & {
  readonly label: string
  readonly ask: () => Promise<Answer> | void
}

/**
 * Answers that take a moment, and show it. Afterwards they stay as they were given for as long as their row is there: a
 * second press in the same place means the same person.
 */
export function CloudChoices({ choices }: { readonly choices: readonly CloudChoice[] }) {
  const { run, isBusy } = useInFlight()
  const [given, setGiven] = useState<string | null>(null)
  const isAnswered = given !== null || isBusy()
  return choices.map(({ label, ask, disabled, ...button }) => (
    <Button
      key={label}
      size="sm"
      {...button}
      {...(given !== null && given !== label && { variant: 'quiet' })}
      icon={given === label ? Check : undefined}
      busy={isBusy(label)}
      disabled={disabled && !isAnswered}
      aria-disabled={isAnswered || undefined}
      onClick={() => {
        if (isAnswered) return
        void run(async () => {
          const answer = await ask()
          if (answer?.ok) setGiven(label)
        }, label)
      }}
    >
      {label}
    </Button>
  ))
}
