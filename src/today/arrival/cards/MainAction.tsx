import type { ReactNode } from 'react'
import { Button, type ButtonProps } from '@/ui/controls/Button.tsx'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import { mainAction } from './cardKeys.ts'
import styles from './cards.module.css'

/** The one thing to do on the card. */
export function MainAction({
  children,
  onClick,
  ...props
}: Omit<ButtonProps, 'onClick'> & { readonly children: ReactNode; readonly onClick: () => void }) {
  return (
    <Button
      {...props}
      {...mainAction.mark}
      variant="primary"
      size="lg"
      className={styles.mainAction}
      onClick={onClick}
    >
      <span className={styles.actionWords}>{children}</span>
      <Kbd keys={['Enter']} />
    </Button>
  )
}
