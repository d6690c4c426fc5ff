import { hasBridge, openDataFolder } from '@/platform/index.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { FolderOpen } from '@/ui/icons/icons.tsx'
import styles from './DataPlace.module.css'

/** Where the data lies on this PC, with the way there. */
export function DataPlace({ path }: { readonly path: string | undefined }) {
  return (
    <div className={`row ${styles.place}`}>
      {path && (
        <code className="truncate" title={path}>
          {path}
        </code>
      )}
      <Button
        size="sm"
        variant="quiet"
        icon={FolderOpen}
        disabled={!hasBridge()}
        onClick={() => void openDataFolder().catch(() => {})}
      >
        Open folder
      </Button>
    </div>
  )
}
