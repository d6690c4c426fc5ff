import { useState } from 'react'
import { Segmented } from '../controls/Segmented.tsx'
import { CelebrationProvider } from '../celebrations/celebrations.tsx'
import { ConfirmProvider } from '../dialogs/confirm.tsx'
import { ToastProvider } from '../toasts/toasts.tsx'
import { ControlSheet } from './ControlSheet.tsx'
import styles from './Gallery.module.css'
import { IconSheet } from './IconSheet.tsx'
import { OverlaySheet } from './OverlaySheet.tsx'
import { TokenSheet } from './TokenSheet.tsx'

const root = document.documentElement

/** Every control in all its looks on one page: the place to judge a change of the kit in both themes. */
export function Gallery() {
  const [theme, setTheme] = useState(root.dataset.theme === 'light' ? 'light' : 'dark')
  return (
    <ToastProvider>
      <ConfirmProvider>
        <CelebrationProvider>
          <main className={`column ${styles.page}`}>
            <header className={`row ${styles.top}`}>
              <div>
                <h1>Interface kit</h1>
                <p>Surfaces, words, controls and icons of the desk.</p>
              </div>
              <Segmented
                label="Theme"
                value={theme}
                options={[
                  { value: 'dark', label: 'Dark' },
                  { value: 'light', label: 'Light' },
                ]}
                onChange={(next) => {
                  root.dataset.theme = next
                  setTheme(next)
                }}
              />
            </header>
            <ControlSheet />
            <OverlaySheet />
            <TokenSheet />
            <IconSheet />
          </main>
        </CelebrationProvider>
      </ConfirmProvider>
    </ToastProvider>
  )
}
