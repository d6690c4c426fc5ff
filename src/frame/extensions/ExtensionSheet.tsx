import { Modal } from '@/ui/dialogs/Modal.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { PlugsInto } from './ExtensionCard.tsx'
import type { Extension } from './extensionCatalog.ts'
import styles from './ExtensionSheet.module.css'
import { InterestSwitch } from './InterestSwitch.tsx'

type ExtensionSheetProps = {
  readonly ext: Extension | undefined
  readonly interested: boolean
  readonly onToggle: (id: string) => void
  readonly onClose: () => void
}

/** What an extension would add, with a mock of its first screen. */
export function ExtensionSheet({ ext, interested, onToggle, onClose }: ExtensionSheetProps) {
  if (!ext) return null
  const { icon: Icon, mock } = ext
  return (
    <Modal isOpen onClose={onClose} title={ext.name} maxWidth="560px">
      <div className={`row name ${styles.promise}`}>
        <span className="centred">
          <Icon size={20} />
        </span>
        <p>{ext.promise}</p>
      </div>
      <p className={styles.detail}>{ext.detail}</p>
      <div
        role="img"
        aria-label={`A mock preview of ${ext.name}. It is not working yet.`}
        className={styles.mock}
      >
        <div className={`row name ${styles.bar}`}>
          <span className={styles.dots}>
            <i />
            <i />
            <i />
          </span>
          <span>{mock.title}</span>
          <Pill>Preview</Pill>
        </div>
        {mock.rows.map(([label, value]) => (
          <div key={label} className={styles.row}>
            <span>{label}</span>
            <strong>{value}</strong>
          </div>
        ))}
      </div>
      <PlugsInto sections={ext.plugsInto} />
      <footer className={styles.footer}>
        <Pill>Coming soon</Pill>
        <InterestSwitch interested={interested} onToggle={() => onToggle(ext.id)} />
      </footer>
    </Modal>
  )
}
