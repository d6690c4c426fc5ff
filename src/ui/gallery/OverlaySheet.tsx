import { useRef, useState } from 'react'
import { ActionMenu } from '../menus/ActionMenu.tsx'
import { Button } from '../controls/Button.tsx'
import { Card, Section } from '../controls/Card.tsx'
import { useCelebration } from '../celebrations/celebrations.tsx'
import { useConfirm } from '../dialogs/confirm.tsx'
import { Field } from '../controls/Field.tsx'
import { TextArea, TextInput } from '../controls/TextInput.tsx'
import { Calendar, Copy, Pencil, Trash2 } from '../icons/icons.tsx'
import { SavingDialog } from '../dialogs/SavingDialog.tsx'
import { useToast } from '../toasts/toasts.tsx'
import styles from './Gallery.module.css'

const nothing = () => undefined

/** Every second try fails, to show both ends. */
let tries = 0
const saveSlowly = () =>
  new Promise((resolve, reject) => setTimeout((tries += 1) % 2 ? reject : resolve, 700))

export function OverlaySheet() {
  const toast = useToast()
  const confirm = useConfirm()
  const { triggerCelebration } = useCelebration()
  const [editing, setEditing] = useState(false)
  const [notes, setNotes] = useState('')
  const [title, setTitle] = useState('Write the opening of the talk')
  const [priority, setPriority] = useState<string | number | null>(1)
  const titleInput = useRef<HTMLInputElement>(null)

  const askToDelete = () =>
    confirm({
      title: 'Delete “Spring talk”?',
      body: 'Its 12 tasks can go to another list first.',
      tone: 'danger',
      confirmLabel: 'Delete all',
      alternative: {
        label: 'Move tasks',
        onSelect: nothing,
        choices: [
          { value: 'work', label: 'Work' },
          { value: 'home', label: 'Home' },
        ],
      },
    })

  return (
    <Section title="What opens above the page">
      <Card className={styles.row}>
        <Button onClick={() => setEditing(true)}>Dialog</Button>
        <Button onClick={() => void askToDelete()}>Question</Button>
        <Button
          onClick={() => void confirm({ title: 'Erase this PC?', tone: 'danger', typeToConfirm: 'erase' })}
        >
          Typed question
        </Button>
        <Button onClick={() => triggerCelebration('goal_achieved', 'Run ten kilometres')}>Celebration</Button>
        <Button onClick={() => toast?.showToast('Saved to your desk.', 'success')}>Toast</Button>
        <Button onClick={() => toast?.showToast('Could not save that. Try again.', 'error')}>Error</Button>
        <Button
          onClick={() =>
            toast?.showToast('Task deleted', 'info', { action: { label: 'Undo', onClick: nothing } })
          }
        >
          Undo
        </Button>
        <ActionMenu
          caption="Write the opening of the talk"
          items={[
            { label: 'Edit', icon: Pencil, hint: 'E', onSelect: () => setEditing(true) },
            { label: 'Duplicate', icon: Copy, onSelect: nothing },
            { label: 'In today’s focus', icon: Calendar, checked: true, onSelect: nothing },
            'divider',
            {
              type: 'segmented',
              label: 'Priority',
              value: priority,
              onChange: setPriority,
              options: [
                { value: 2, label: 'High', color: 'var(--danger)' },
                { value: 1, label: 'Medium', color: 'var(--item-amber)' },
                { value: 0, label: 'Low', color: 'var(--item-green)' },
              ],
            },
            'divider',
            { label: 'Archive', disabled: true },
            { label: 'Delete', icon: Trash2, danger: true, onSelect: () => void askToDelete() },
          ]}
        />
      </Card>
      <SavingDialog
        isOpen={editing}
        onClose={() => setEditing(false)}
        holds={{ title, notes }}
        title="Edit task"
        initialFocus={titleInput}
        enterSaves
        aside="Ctrl + Enter to save"
        saveLabel="Save task"
        canSave={title.trim() !== ''}
        onSave={saveSlowly}
      >
        <div className={styles.stack}>
          <Field label="Title">
            <TextInput ref={titleInput} value={title} onChange={setTitle} />
          </Field>
          <Field label="Notes" optional>
            <TextArea value={notes} onChange={setNotes} placeholder="Anything that helps you start" />
          </Field>
        </div>
      </SavingDialog>
    </Section>
  )
}
