/*
 * Lists the shortcuts with a recorder on each row and refuses a combination that another action
 * already holds. It keeps no copy of the shortcuts: a change goes to onChange as a complete new
 * object, and the rows follow when the parent passes it back.
 */
import { useId } from 'react'
import { sameCombo } from './keyCombo.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { KeyComboRecorder } from './KeyComboRecorder.tsx'
import { shortcutLabels } from './keyCaps.ts'
import { defaultSettings, type AppSettings, type KeyCombo, type ShortcutName } from '../settings.ts'
import styles from './ShortcutListEditor.module.css'

type Shortcuts = AppSettings['shortcuts']
type ShortcutListEditorProps = {
  readonly shortcuts: Shortcuts
  readonly onChange: (shortcuts: Shortcuts) => void
}

const labelOf = (action: ShortcutName): string => shortcutLabels[action] ?? action

export function ShortcutListEditor({ shortcuts, onChange }: ShortcutListEditorProps) {
  const id = useId()
  const rows = Object.entries(shortcuts) as [ShortcutName, KeyCombo][]

  const record = (action: ShortcutName, combo: KeyCombo): string | undefined => {
    // The action's own row is skipped, so recording its present keys again is accepted. Letter
    // case is ignored: Alt+D clashes with a stored Alt+d.
    const holder = rows.find(([other, taken]) => other !== action && sameCombo(taken, combo))
    if (holder) return `Already used for "${labelOf(holder[0])}". Pick another.`
    // Returning undefined after this tells the recorder to stop listening; the string above keeps
    // it listening.
    onChange({ ...shortcuts, [action]: combo })
    return undefined
  }

  return (
    <ul>
      {rows.map(([action, combo]) => {
        // Reset shows only where a default exists and differs. It writes the default directly,
        // without the duplicate check in record.
        const usual = defaultSettings.shortcuts[action]
        return (
          <li key={action} className={`row ${styles.row}`}>
            <span id={`${id}-${action}`} className="grow">
              {labelOf(action)}
            </span>
            {usual && !sameCombo(combo, usual) && (
              <Button
                size="sm"
                variant="quiet"
                aria-describedby={`${id}-${action}`}
                onClick={() => onChange({ ...shortcuts, [action]: usual })}
              >
                Reset
              </Button>
            )}
            <KeyComboRecorder
              combo={combo}
              label={labelOf(action)}
              onRecord={(recorded) => record(action, recorded)}
            />
          </li>
        )
      })}
    </ul>
  )
}
