import { useId } from 'react'
import { useStaysHere } from '@/account/accountStore.tsx'
import { lineField } from '@/store/lineField.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Lightbulb, Trash2 } from '@/ui/icons/icons.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import type { ExtensionSuggestion } from './extensionIdeas.ts'
import styles from './IdeaBox.module.css'

type IdeaBoxProps = {
  readonly ideas: readonly ExtensionSuggestion[]
  readonly error: string
  /** Answers false when it could not be saved. */
  readonly onAdd: (text: string) => Promise<boolean>
  readonly onRemove: (idea: ExtensionSuggestion) => void
}

const mostLetters = 300
const useLine = lineField()

export function IdeaBox({ ideas, error, onAdd, onRemove }: IdeaBoxProps) {
  const id = useId()
  const staysHere = useStaysHere()
  const { text, setText, send } = useLine(onAdd)

  return (
    <section aria-labelledby={id} className={styles.box}>
      <header className="row">
        <Lightbulb size={20} />
        <h2 id={id}>Something else?</h2>
      </header>
      <p className={styles.question}>What tool would you add?</p>
      <form
        onSubmit={(event) => {
          event.preventDefault()
          void send()
        }}
      >
        <TextInput
          className="grow"
          aria-label="What tool would you add?"
          placeholder="For example: a plant care log"
          maxLength={mostLetters}
          value={text}
          onChange={setText}
        />
        <Button type="submit" disabled={!text.trim()}>
          Save my idea
        </Button>
      </form>
      <p className={`caption ${styles.note}`}>
        {staysHere
          ? 'Saved on this computer and included in your backups. Nothing is sent anywhere.'
          : 'Saved with your data, and included in your backups and your sync.'}
      </p>
      {error && (
        <p role="alert" className={styles.error}>
          {error}
        </p>
      )}
      {ideas.length > 0 && (
        <ul>
          {ideas.map((idea) => (
            <li key={idea.at} className="row">
              <span className="grow">{idea.text}</span>
              <IconButton
                label={`Remove idea: ${idea.text}`}
                icon={Trash2}
                size="sm"
                tooltip={false}
                onClick={() => onRemove(idea)}
              />
            </li>
          ))}
        </ul>
      )}
    </section>
  )
}
