import { useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { ChoiceChips } from '@/ui/controls/ChoiceChips.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { FileDown } from '@/ui/icons/icons.tsx'
import { DateTimePicker } from '@/ui/pickers/index.tsx'
import styles from './DiaryExportDialog.module.css'
import type { ExportChoice, ExportFormat, ExportScope } from './exportDiary.ts'

type DiaryExportDialogProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly onExport: (choice: ExportChoice) => Promise<unknown>
  readonly counts: { readonly all: number; readonly year: number; readonly month: number }
  readonly hasCurrent?: boolean
  /** A day key. */
  readonly today: string
}

const formats: readonly { readonly value: ExportFormat; readonly label: string }[] = [
  { value: 'pdf', label: 'Journal (.pdf)' },
  { value: 'md', label: 'Markdown (.md)' },
  { value: 'html', label: 'Web page (.html)' },
]
const hints: Readonly<Record<ExportFormat, string>> = {
  pdf: 'A printed-journal PDF: cover, one entry per page on ruled paper, with your mood and stickers.',
  md: 'Plain text that any notes app can open.',
  html: 'Opens in a browser and keeps formatting and sketches.',
}

/** Keeps the choices from one opening to the next. */
export function DiaryExportDialog({
  isOpen,
  onClose,
  onExport,
  counts,
  hasCurrent = false,
  today,
}: DiaryExportDialogProps) {
  const [scope, setScope] = useState<ExportScope>('all')
  const [format, setFormat] = useState<ExportFormat>('pdf')
  const [plain, setPlain] = useState(false)
  const [from, setFrom] = useState(`${today.slice(0, 8)}01`)
  const [to, setTo] = useState(today)
  const [wasOpen, setWasOpen] = useState(isOpen)
  if (isOpen !== wasOpen) {
    setWasOpen(isOpen)
    setFrom(from || `${today.slice(0, 8)}01`)
    setTo(to || today)
  }
  const { run, isBusy } = useInFlight()
  const shown = scope === 'current' && !hasCurrent ? 'all' : scope
  const isIncomplete = shown === 'range' && (!from || !to || from > to)

  const scopes: readonly { readonly value: ExportScope; readonly label: string }[] = [
    ...(hasCurrent ? [{ value: 'current' as const, label: 'This entry' }] : []),
    { value: 'month', label: `This month (${counts.month})` },
    { value: 'year', label: `This year (${counts.year})` },
    { value: 'all', label: `Everything (${counts.all})` },
    { value: 'range', label: 'Date range' },
  ]

  return (
    <Modal
      isOpen={isOpen}
      title="Export your diary"
      maxWidth={500}
      onClose={onClose}
      footer={
        <>
          <Button onClick={onClose}>Cancel</Button>
          <Button
            variant="primary"
            icon={FileDown}
            busy={isBusy()}
            disabled={isIncomplete}
            onClick={() => void run(() => onExport({ scope: shown, format, plain, from, to }))}
          >
            {isBusy() ? 'Saving…' : format === 'pdf' ? 'Save PDF' : 'Save file'}
          </Button>
        </>
      }
    >
      <div className={styles.choices}>
        <p>It&apos;s your story. Save a copy you keep, outside the app.</p>
        <section>
          <h4>What</h4>
          <ChoiceChips label="What to export" value={shown} options={scopes} onChoose={setScope} />
          {shown === 'range' && (
            <div className={styles.range}>
              <Field label="From">
                <DateTimePicker
                  mode="date"
                  ariaLabel="From date"
                  value={from}
                  latest={to || today}
                  onChange={setFrom}
                />
              </Field>
              <Field label="To">
                <DateTimePicker
                  mode="date"
                  ariaLabel="To date"
                  value={to}
                  earliest={from}
                  latest={today}
                  onChange={setTo}
                />
              </Field>
            </div>
          )}
        </section>
        <section>
          <h4>Format</h4>
          <ChoiceChips label="Format" value={format} options={formats} onChoose={setFormat} />
          <p className="hint" role="status">
            {isBusy() && format === 'pdf'
              ? 'Your pages are being laid out. Years of a diary can take a few minutes.'
              : `${hints[format]} The file is not encrypted.`}
          </p>
          {format === 'pdf' && (
            <Checkbox checked={plain} onChange={setPlain}>
              Print-friendly (white paper, no texture)
            </Checkbox>
          )}
        </section>
      </div>
    </Modal>
  )
}
