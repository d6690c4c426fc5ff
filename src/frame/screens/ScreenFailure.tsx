import { isRouteErrorResponse, useRouteError } from 'react-router-dom'
import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { AlertCircle } from '@/ui/icons/icons.tsx'
import styles from './ScreenFailure.module.css'

/** In place of a screen that could not be drawn. An address that leads nowhere draws nothing. */
export function ScreenFailure() {
  const error = useRouteError()
  if (isRouteErrorResponse(error)) return null
  return (
    <div role="alert" className={styles.failure}>
      <EmptyState
        icon={AlertCircle}
        title="This page could not be shown"
        text="What you have saved is safe. Loading the page again usually helps."
        action={<Button onClick={() => location.reload()}>Load again</Button>}
      />
    </div>
  )
}
