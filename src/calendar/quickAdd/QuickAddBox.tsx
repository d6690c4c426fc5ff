import { useMemo, type Ref } from 'react'
import { CornerDownLeft } from '@/ui/icons/icons.tsx'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { lineField } from '@/store/lineField.ts'
import { oneOf } from '@/store/parsers.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { useNow } from '@/ui/page/useNow.ts'
import { describeEntry, readEntry, type QuickAddKind } from './quickAddCalendar.ts'
import styles from './QuickAddBox.module.css'

const kindValue = storedValue<QuickAddKind>({
  key: 'calendar_quick_kind',
  fallback: 'event',
  parse: oneOf('event', 'task'),
  plainText: true,
  follows: true,
})
const kinds = [
  { value: 'event', label: 'Event' },
  { value: 'task', label: 'Task' },
] as const
const placeholders: Readonly<Record<QuickAddKind, string>> = {
  event: 'Quick add: "Call mom Fri 7:30pm"',
  task: 'Quick add: "Write report tomorrow 10am for 1h"',
}

const useLine = lineField()

/** One typed line becomes an event or a task. */
export function QuickAddBox({
  inputRef,
  onAdd,
}: {
  readonly inputRef: Ref<HTMLInputElement>
  /** False when it was not added; at once for a text that names nothing. */
  readonly onAdd: (text: string, kind: QuickAddKind) => Promise<boolean> | boolean
}) {
  const [kind, setKind] = useStored(kindValue)
  const now = useNow()
  const { text, setText, onKeyDown } = useLine((line) => onAdd(line, kind))
  const result = useMemo(() => (text.trim() ? readEntry(text, kind, now) : null), [text, kind, now])

  return (
    <div className={`row ${styles.box}`}>
      <Segmented size="sm" label="Quick add type" value={kind} options={kinds} onChange={setKind} />
      <input
        ref={inputRef}
        className={styles.input}
        aria-label="Quick add"
        autoComplete="off"
        placeholder={placeholders[kind]}
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => {
          onKeyDown(event)
          if (event.key !== 'Escape' || event.nativeEvent.isComposing) return
          event.preventDefault()
          setText('')
          event.currentTarget.blur()
        }}
      />
      {result?.title && (
        <span className={`hint ${styles.preview}`} role="status">
          <span className={styles.title}>
            <b>{result.title}</b>
            {' · '}
          </span>
          <span className={`truncate ${styles.when}`}>{describeEntry(result, kind, now)}</span>
        </span>
      )}
      {text ? (
        <CornerDownLeft className={styles.enter} size={15} aria-hidden />
      ) : (
        <span title="Keyboard: N quick add · T today · ← → move · D W M A views" className={styles.key}>
          <Kbd keys={['N']} />
        </span>
      )}
    </div>
  )
}
