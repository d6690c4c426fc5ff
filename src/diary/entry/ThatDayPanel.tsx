import { useEffect, useState } from 'react'
import { useStaysHere } from '@/account/accountStore.tsx'
import { keepCaret } from '@/notes/editor/leadIntoText.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Plus } from '@/ui/icons/icons.tsx'
import { linesOf, loadThatDay, summaryParagraph, type ThatDay } from './thatDay.ts'
import styles from './ThatDayPanel.module.css'

type ThatDayPanelProps = { readonly day: string; readonly onAdd: (paragraph: string) => void }

/** Mounted anew for each day. */
export function ThatDayPanel({ day, onAdd }: ThatDayPanelProps) {
  const staysHere = useStaysHere()
  const [found, setFound] = useState<ThatDay | null>(null)
  useEffect(() => {
    let isShown = true
    loadThatDay(day).then(
      (loaded) => isShown && setFound(loaded),
      () => undefined,
    )
    return () => {
      isShown = false
    }
  }, [day])

  if (!found) return <aside className={styles.panel} />
  const lines = linesOf(found)
  return (
    <aside className={styles.panel} onMouseDown={keepCaret}>
      <h3>That day in Pellmora</h3>
      {lines.length === 0 ? (
        <p>Nothing tracked that day. That&apos;s fine too.</p>
      ) : (
        <>
          <ul>
            {lines.map(({ label, detail }) => (
              <li key={label}>
                <b>{label}</b>
                <span>{detail}</span>
              </li>
            ))}
          </ul>
          <Button size="sm" icon={Plus} onClick={() => onAdd(summaryParagraph(found))}>
            Add to entry
          </Button>
        </>
      )}
      <p className={styles.note}>
        {staysHere ? 'Only on this computer.' : 'Only for you.'} Helps you remember, nothing more.
      </p>
    </aside>
  )
}
