import { useEffect, useRef } from 'react'
import { IconButton } from '@/ui/controls/Button.tsx'
import { dialogLayers } from '@/ui/dialogs/dialogLayers.ts'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Search, X } from '@/ui/icons/icons.tsx'
import { takesLetters } from '@/ui/page/typingTarget.ts'
import styles from './SettingsSearch.module.css'

type SettingsSearchProps = { readonly value: string; readonly onChange: (text: string) => void }

export function SettingsSearch({ value, onChange }: SettingsSearchProps) {
  const input = useRef<HTMLInputElement>(null)

  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== '/' || event.ctrlKey || event.altKey || event.metaKey) return
      if (event.defaultPrevented || dialogLayers.length > 0 || takesLetters(document.activeElement)) return
      event.preventDefault()
      input.current?.focus()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [])

  return (
    <div className={styles.search}>
      <TextInput
        ref={input}
        type="search"
        icon={Search}
        aria-label="Find a setting"
        placeholder="Find a setting (press /)"
        value={value}
        onChange={onChange}
        onKeyDown={(event) => {
          if (event.key !== 'Escape' || !value) return
          event.preventDefault()
          onChange('')
        }}
      />
      {value && (
        <IconButton
          size="sm"
          icon={X}
          label="Clear search"
          tooltip={false}
          className={styles.clear}
          onClick={() => {
            onChange('')
            input.current?.focus()
          }}
        />
      )}
    </div>
  )
}
