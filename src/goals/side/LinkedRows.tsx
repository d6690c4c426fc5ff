/*
 * Draws a titled list of things linked to a goal, with one button below it that stays in every
 * state. Rows come first: as long as there are some, neither loading nor an error is shown.
 */
import type { ReactNode } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Section } from '@/ui/controls/Card.tsx'
import styles from './GoalSidePanel.module.css'

type LinkedRow = {
  readonly id: string
  readonly icon: ReactNode
  readonly name: string
  /**
   * `done` only marks the text for styling; when false, the attribute is left out altogether.
   */
  readonly state?: { readonly text: string; readonly done: boolean }
}

type LinkedRowsProps = {
  readonly title: string
  readonly rows: readonly LinkedRow[]
  /** Said once it is known that there are none. */
  readonly empty: string
  readonly loading: boolean
  /**
   * Only whether it is set counts. It replaces the `empty` text, since after a failed reading
   * nobody knows that there are none.
   */
  readonly error: unknown
  readonly onOpen: (id: string) => void
  readonly action: { readonly label: string; readonly onClick: () => void }
}

/** What another part of the application holds for a goal, as its side panel shows it. */
export const LinkedRows = ({ title, rows, empty, loading, error, onOpen, action }: LinkedRowsProps) => (
  <Section level={3} title={title}>
    {rows.length === 0 ? (
      !loading && <p className="hint">{error ? `${title} could not be read.` : empty}</p>
    ) : (
      <ul>
        {rows.map(({ id, icon, name, state }) => (
          <li key={id}>
            <button type="button" className={`row pressable ${styles.item}`} onClick={() => onOpen(id)}>
              {icon}
              <span className={`truncate grow ${styles.name}`}>{name}</span>
              {state && <small data-done={state.done || undefined}>{state.text}</small>}
            </button>
          </li>
        ))}
      </ul>
    )}
    <Button size="sm" onClick={action.onClick}>
      {action.label}
    </Button>
  </Section>
)
