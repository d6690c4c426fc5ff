/*
 * Fills the window while the store cannot be opened and offers the ways out: another try, a
 * backup, or a new file. One step value drives the whole view. The buttons' work runs through
 * `attempt`, which shows the working step, waits for a function that resolves to the next step,
 * and stores that result. A failed try leads back to the question with a message. A successful one
 * either reloads the page at once or shows a closing message whose button reloads it.
 */
import { useEffect, useState } from 'react'
import type { StoreTrouble } from '@bridge/appBridge.ts'
import { getStorageInfo, recoverStore } from '@/platform/index.ts'
import { restoreBackup } from '@/store/backup.ts'
import { DataPlace } from '@/settings/data/DataPlace.tsx'
import { ThemeProvider } from '@/settings/theme.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { ConfirmProvider, useConfirm } from '@/ui/dialogs/confirm.tsx'
import { RefreshCw, Upload } from '@/ui/icons/icons.tsx'
import { LogoMark } from '../logo/LogoMark.tsx'
import styles from './ClosedData.module.css'

/**
 * The Record type makes the compiler ask for a text as soon as StoreTrouble gains another kind.
 */
const words: Readonly<Record<StoreTrouble, string>> = {
  damaged:
    'The file that holds your tasks, notes and everything else is damaged. It stays as it is, and a backup brings your data back.',
  full: 'The disk is full, and Pellmora needs a little room on it to open your data. Nothing in it has changed.',
  closed:
    'This PC did not let Pellmora use the file that holds your data. Perhaps another program holds the file, or you may not write to its folder. Nothing in it has changed.',
}

/**
 * One value holds the whole state, so a failure message and running work cannot be shown together:
 * entering `working` drops the earlier `failure`.
 */
type Step =
  | { readonly name: 'asking'; readonly failure?: string }
  | { readonly name: 'working'; readonly work: 'retry' | 'restore' | 'anew' }
  | { readonly name: 'done'; readonly rows: number; readonly keptAs: string | null }
  | { readonly name: 'opened' }

/**
 * Splits at both kinds of slash: `C:\data\old.db` and `/data/old.db` both give `old.db`.
 */
const fileName = (path: string) => path.split(/[\\/]/).at(-1)
/**
 * The caller words zero rows itself, so only counts from 1 upwards arrive here.
 */
const backAgain = (count: number) =>
  count === 1 ? '1 entry is back.' : `${count.toLocaleString()} entries are back.`

function Recovery({ trouble }: { readonly trouble: StoreTrouble }) {
  const [step, setStep] = useState<Step>({ name: 'asking' })
  const [path, setPath] = useState('')
  const confirm = useConfirm()

  // The path is only for display. If the lookup fails it stays empty, and the ways to recover work
  // all the same.
  useEffect(() => {
    void getStorageInfo().then(
      (info) => setPath(info?.dbPath ?? ''),
      () => {},
    )
  }, [])

  // `run` decides the next step by what it resolves to. A rejection becomes `asking` with a
  // general message, so the view cannot stay stuck in `working`.
  const attempt = async (work: 'retry' | 'restore' | 'anew', run: () => Promise<Step>) => {
    // Each button shows only its own work as busy, so this check is what turns away a click on
    // another one meanwhile.
    if (step.name === 'working') return
    setStep({ name: 'working', work })
    setStep(
      await run().catch((error: unknown): Step => {
        console.error('The data could not be brought back:', error)
        return { name: 'asking', failure: 'That did not work. The file has not changed.' }
      }),
    )
  }

  // Three ends: not opened gives the caller's `failure`, opened with an old file put aside gives
  // `done` so that its name can be shown, and opened without one reloads at once, as there is
  // nothing to tell.
  const recover = async (anew: boolean, failure: string): Promise<Step> => {
    const answer = await recoverStore(anew)
    if (!answer.opened) return { name: 'asking', failure }
    if (answer.keptAs) return { name: 'done', rows: answer.rows, keptAs: answer.keptAs }
    location.reload()
    // The reload does not stop this function, so a step is still due; without a `failure`, no
    // error appears before the page goes.
    return { name: 'asking' }
  }

  const retry = () => attempt('retry', () => recover(false, 'The data still cannot be opened.'))

  const restore = () =>
    attempt('restore', async () => {
      const answer = await restoreBackup()
      if (answer.restored) return { name: 'done', rows: answer.rows, keptAs: answer.safetyCopy }
      // Tests whether the key is there, not what it holds. This step has its own text, because no
      // backup was restored.
      if ('opened' in answer) return { name: 'opened' }
      // Spreading `false` adds nothing, so an answer without an `error` returns to the buttons
      // with no message.
      return { name: 'asking', ...('error' in answer && { failure: answer.error }) }
    })

  // The question comes before `attempt`, so cancelling leaves the step, and a failure already
  // shown, as they were.
  const startAnew = async () => {
    const isSure = await confirm({
      title: 'Start without a backup?',
      body: 'Pellmora begins anew and takes over whatever can still be read. The old file is kept beside the new one.',
      tone: 'neutral',
      confirmLabel: 'Start anew',
      cancelLabel: 'Cancel',
    })
    if (!isSure) return
    await attempt('anew', () =>
      recover(true, 'A new file could not be made. Is there free space on the disk?'),
    )
  }

  // Both steps leave the buttons behind; only a reload leads on. With 0 rows and a kept file the
  // text reads "Nothing could be read from the old file. It is kept as old.db."
  if (step.name === 'done' || step.name === 'opened')
    return (
      <section className={styles.content} role="status">
        <LogoMark size={56} />
        <h1>Ready again</h1>
        {step.name === 'opened' ? (
          <p>Your data can be opened again. No backup was restored, and nothing in it has changed.</p>
        ) : (
          <p>
            {step.rows > 0 ? backAgain(step.rows) : 'Nothing could be read from the old file.'}
            {step.keptAs && (
              <>
                {' '}
                {step.rows > 0 ? 'The old file' : 'It'} is kept as{' '}
                <span className={styles.name}>{fileName(step.keptAs)}</span>.
              </>
            )}
          </p>
        )}
        <div className={styles.actions}>
          <Button variant="primary" size="lg" autoFocus onClick={() => location.reload()}>
            Open Pellmora
          </Button>
        </div>
      </section>
    )

  const busy = (work: 'retry' | 'restore' | 'anew') => step.name === 'working' && step.work === work
  return (
    <section className={styles.content}>
      <LogoMark size={56} />
      <h1>Your data could not be opened</h1>
      <p>{words[trouble]}</p>
      <div className={styles.place}>
        <DataPlace path={path} />
      </div>
      <div className={styles.actions}>
        {trouble !== 'damaged' && (
          <Button variant="primary" size="lg" icon={RefreshCw} busy={busy('retry')} onClick={retry}>
            Try again
          </Button>
        )}
        <Button
          variant={trouble === 'damaged' ? 'primary' : 'secondary'}
          size="lg"
          icon={Upload}
          busy={busy('restore')}
          onClick={restore}
        >
          Restore a backup
        </Button>
        <Button variant="quiet" busy={busy('anew')} onClick={startAnew}>
          Start without a backup
        </Button>
      </div>
      <p role="alert" className={styles.failure}>
        {step.name === 'asking' && step.failure}
      </p>
    </section>
  )
}

/** In place of the application while its data cannot be opened. */
export function ClosedData({ trouble }: { readonly trouble: StoreTrouble }) {
  // Recovery calls `useConfirm`, so it has to sit inside ConfirmProvider and cannot be merged into
  // this component.
  return (
    <ThemeProvider>
      <ConfirmProvider>
        <main className={styles.screen}>
          <Recovery trouble={trouble} />
        </main>
      </ConfirmProvider>
    </ThemeProvider>
  )
}
