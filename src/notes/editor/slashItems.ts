import type { ChainedCommands } from '@tiptap/core'
import type { IconSlot } from '@/ui/icons/iconSlot.tsx'
import {
  CheckSquare,
  Code,
  Heading1,
  Heading2,
  Heading3,
  List,
  ListOrdered,
  Minus,
  PenLine,
  Quote,
  StickyNote,
  Type,
} from '@/ui/icons/icons.tsx'

export type SlashItem = {
  readonly id: string
  readonly label: string
  readonly hint: string
  readonly icon: IconSlot
  /** Missing for what the editor does itself. */
  readonly run?: (chain: ChainedCommands) => ChainedCommands
}

const heading = (level: 1 | 2 | 3, icon: IconSlot): SlashItem => ({
  id: `h${level}`,
  label: `Heading ${level}`,
  hint: '#'.repeat(level),
  icon,
  run: (chain) => chain.setHeading({ level }),
})

export const slashItems: readonly SlashItem[] = [
  { id: 'p', label: 'Text', hint: 'Plain paragraph', icon: Type, run: (chain) => chain.setParagraph() },
  heading(1, Heading1),
  heading(2, Heading2),
  heading(3, Heading3),
  { id: 'ul', label: 'Bullet list', hint: '-', icon: List, run: (chain) => chain.toggleBulletList() },
  {
    id: 'ol',
    label: 'Numbered list',
    hint: '1.',
    icon: ListOrdered,
    run: (chain) => chain.toggleOrderedList(),
  },
  { id: 'todo', label: 'Checklist', hint: '[ ]', icon: CheckSquare, run: (chain) => chain.toggleTaskList() },
  { id: 'quote', label: 'Quote', hint: '>', icon: Quote, run: (chain) => chain.toggleBlockquote() },
  { id: 'code', label: 'Code block', hint: '```', icon: Code, run: (chain) => chain.toggleCodeBlock() },
  { id: 'hr', label: 'Divider', hint: '---', icon: Minus, run: (chain) => chain.setHorizontalRule() },
  { id: 'sketch', label: 'Sketch', hint: 'Draw with the cursor or a pen', icon: PenLine },
  {
    id: 'notelink',
    label: 'Link to a note',
    hint: '[[',
    icon: StickyNote,
    run: (chain) => chain.insertContent('[['),
  },
]

export function findSlashItems(query: string, allowNoteLinks: boolean): readonly SlashItem[] {
  const words = query.trim().toLowerCase()
  return slashItems.filter(
    ({ id, label }) =>
      (allowNoteLinks || id !== 'notelink') && (label.toLowerCase().includes(words) || id.includes(words)),
  )
}
