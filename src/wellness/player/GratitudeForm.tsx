/*
 * Asks for one good thing and hands it on trimmed, together with the wish to save it in the diary.
 * The text itself lives in the parent, which passes it in and hears each change; only the tick of
 * the checkbox is kept here.
 */
import { useState, type RefObject } from 'react'
import { useDiaryKey } from '@/diary/lock/useDiaryKey.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import styles from './PracticePlayer.module.css'

export type Gratitude = { readonly line: string; readonly saveToDiary: boolean }

type GratitudeFormProps = {
  readonly canSave: boolean
  readonly fieldRef: RefObject<HTMLInputElement | null>
  readonly text: string
  readonly onText: (text: string) => void
  readonly onKeep: (gratitude: Gratitude) => unknown
}

export function GratitudeForm({ canSave, fieldRef, text, onText, onKeep }: GratitudeFormProps) {
  const [wantsDiary, setWantsDiary] = useState(true)
  const line = text.trim()
  // The tick starts set and stays so while the diary is locked and the checkbox is not drawn, so
  // `canSave` has to be part of this.
  const saveToDiary = canSave && wantsDiary
  // Does nothing without a line or when the diary is not to have it.
  useDiaryKey(() => line && saveToDiary && onKeep({ line, saveToDiary }))
  const question = "What's one good thing from today?"
  return (
    <form
      className={styles.gratitude}
      onSubmit={(event) => {
        event.preventDefault()
        // A form can be submitted by other means than its disabled button, so an empty line is
        // stopped here as well.
        if (line) onKeep({ line, saveToDiary })
      }}
    >
      <h3>{question}</h3>
      <TextInput
        ref={fieldRef}
        size="lg"
        aria-label={question}
        placeholder="Small things count…"
        maxLength={200}
        value={text}
        onChange={onText}
      />
      {canSave ? (
        <Checkbox checked={wantsDiary} onChange={setWantsDiary}>
          Also save it in today&apos;s Diary
        </Checkbox>
      ) : (
        <p className={styles.quiet}>Your diary is locked, so this stays a quiet moment just for you.</p>
      )}
      <Button type="submit" variant="primary" size="lg" disabled={!line}>
        Keep it
      </Button>
    </form>
  )
}
