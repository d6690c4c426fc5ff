import { useRef, useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { arrowStep } from '@/ui/controls/radioKeys.ts'
import { Pill } from '@/ui/controls/Pill.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Mic, Plus } from '@/ui/icons/icons.tsx'
import { menuRule } from '@/ui/menus/placement.ts'
import { Popover } from '@/ui/menus/Popover.tsx'
import { entryTypes, type DiaryEntryType } from '../diaryWords.ts'
import styles from './NewEntryButton.module.css'

export function NewEntryButton({ onStart }: { readonly onStart: (type: DiaryEntryType) => void }) {
  const [open, setOpen] = useState(false)
  const trigger = useRef<HTMLButtonElement>(null)
  const close = () => setOpen(false)
  return (
    <>
      <Button
        ref={trigger}
        variant="primary"
        icon={Plus}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        New entry
      </Button>
      {open && (
        <Popover
          role="menu"
          aria-label="New entry"
          anchor={trigger}
          rule={menuRule('start')}
          className={styles.menu}
          firstFocus={(box) => box.querySelector('button')}
          onClose={close}
          onPointerLeave={close}
          onKeyDown={(event) => {
            const step = arrowStep(event.key)
            if (step === 0) return
            event.preventDefault()
            const items = [...event.currentTarget.querySelectorAll<HTMLElement>('button:enabled')]
            const next = items.findIndex((item) => item === document.activeElement) + step
            items.at(next % items.length)?.focus()
          }}
        >
          {entryTypes.map(({ id, emoji, label, hint }) => (
            <button
              key={id}
              type="button"
              role="menuitem"
              onClick={() => {
                close()
                onStart(id)
              }}
            >
              <EmojiIcon e={emoji} size={18} />
              <span>
                <b>{label}</b>
                {hint}
              </span>
            </button>
          ))}
          <button type="button" role="menuitem" disabled title="Voice entries arrive with the speech engine">
            <Mic size={18} />
            <span>
              <b>Voice entry</b>
            </span>
            <Pill>Soon</Pill>
          </button>
        </Popover>
      )}
    </>
  )
}
