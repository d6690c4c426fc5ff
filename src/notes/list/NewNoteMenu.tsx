import { useState, type MouseEvent } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { PenLine, Plus, StickyNote } from '@/ui/icons/icons.tsx'
import { ActionMenu, type Anchor } from '@/ui/menus/ActionMenu.tsx'
import { createNote, createSketch } from '../noteActions.ts'
import { fillTemplate, noteTemplates } from '../noteTemplates.ts'

export function NewNoteMenu() {
  const [anchor, setAnchor] = useState<Anchor | null>(null)
  const toggle = ({ currentTarget }: MouseEvent<HTMLButtonElement>) =>
    setAnchor(anchor ? null : { rect: currentTarget.getBoundingClientRect() })
  return (
    <>
      <Button
        variant="primary"
        icon={Plus}
        aria-haspopup="menu"
        aria-expanded={anchor !== null}
        onClick={toggle}
      >
        New
      </Button>
      {anchor && (
        <ActionMenu
          label="New note"
          anchor={anchor}
          onClose={() => setAnchor(null)}
          items={[
            { label: 'Blank note', icon: StickyNote, onSelect: () => createNote() },
            { label: 'Sketch', icon: PenLine, onSelect: createSketch },
            'divider',
            { type: 'heading', label: 'From a template' },
            ...noteTemplates
              .filter(({ id }) => id !== 'blank')
              .map((template) => ({
                label: template.name,
                icon: <EmojiIcon e={template.emoji} size={16} />,
                onSelect: () => {
                  const { title, html } = fillTemplate(template)
                  return createNote({ title, content: html })
                },
              })),
          ]}
        />
      )}
    </>
  )
}
