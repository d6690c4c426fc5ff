import { useState } from 'react'
import { IconButton } from '@/ui/controls/Button.tsx'
import { TextInput, type TextInputProps } from '@/ui/controls/TextInput.tsx'
import { Eye, EyeOff } from '@/ui/icons/icons.tsx'
import styles from './SecretField.module.css'

/** Hidden as it is typed, until the person wants to see it. `what` names the secret: "password". */
export function SecretField({ what, ...input }: TextInputProps & { readonly what: string }) {
  const [isShown, setIsShown] = useState(false)
  return (
    <span className={styles.field}>
      <TextInput
        spellCheck={false}
        autoCapitalize="none"
        autoCorrect="off"
        {...input}
        autoComplete={isShown ? 'off' : (input.autoComplete ?? 'off')}
        type={isShown ? 'text' : 'password'}
      />
      <IconButton
        label={`${isShown ? 'Hide' : 'Show'} ${what}`}
        icon={isShown ? EyeOff : Eye}
        size="sm"
        aria-pressed={isShown}
        disabled={input.disabled}
        className={styles.toggle}
        onClick={() => setIsShown(!isShown)}
      />
    </span>
  )
}
