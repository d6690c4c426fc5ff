import { useCallback, useEffect, useMemo, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { useStore } from 'zustand'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { useEditorAhead } from '@/notes/editor/lazyEditor.ts'
import { useProfile } from '@/settings/profile.tsx'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { ArrowLeft, FileDown, Lock, Settings2, ShieldCheck } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import type { DaySignals } from './dayActivityService.ts'
import { diaryStore } from './store/diaryStore.ts'
import styles from './DiaryPage.module.css'
import { diaryService } from './diaryService.ts'
import type { DiaryEntryType } from './diaryWords.ts'
import { EntryEditor } from './entry/EntryEditor.tsx'
import { DiaryExportDialog } from './export/DiaryExportDialog.tsx'
import { exportDiary, isInScope } from './export/exportDiary.ts'
import { DiaryInsightsView } from './insights/DiaryInsightsView.tsx'
import { signalsSince } from './insights/insights.ts'
import { DiaryLockScreen } from './lock/DiaryLockScreen.tsx'
import { DiaryPrivacyDialog } from './lock/DiaryPrivacyDialog.tsx'
import { unkeptCode } from './lock/unkeptCode.ts'
import { ProtectDiaryDialog } from './lock/ProtectDiaryDialog.tsx'
import { Banners } from './page/Banners.tsx'
import { CantOpenPanel, WelcomePanel } from './page/Panels.tsx'
import { useDiarySync } from './page/useDiarySync.ts'
import { useNewRequest } from './page/useNewRequest.ts'
import { DiarySidebar } from './timeline/DiarySidebar.tsx'
import { daysAround } from './timeline/timeline.ts'

type View = 'entry' | 'insights'
const views = [
  { value: 'entry', label: 'Entry' },
  { value: 'insights', label: 'Insights' },
] as const

/** Read anew whenever the insights are opened. */
function Insights({ onOpenDay }: { readonly onOpenDay: (day: string, entryId?: string) => void }) {
  const entries = useStore(diaryStore.state, (state) => state.entries)
  const [signals, setSignals] = useState<DaySignals>({})
  useEffect(() => {
    diaryService.getSignals(signalsSince()).then(setSignals, () => undefined)
  }, [])
  return <DiaryInsightsView entries={entries} signals={signals} onOpenDay={onOpenDay} />
}

export function DiaryPage() {
  const navigate = useNavigate()
  const state = useStore(diaryStore.state)
  const { vault, isOpen, entries, entry, loaded } = state
  const [view, setView] = useState<View>('entry')
  /** Null for the one that it is. */
  const [chosenMonth, setMonth] = useState<Date | null>(null)
  const [dialog, setDialog] = useState<'protect' | 'privacy' | 'export' | null>(null)
  const [calmed, setCalmed] = useState<ReadonlySet<string>>(new Set())
  // What was open over the diary does not come back with it. The recovery code stays: it is shown once.
  if (vault && !isOpen && dialog && dialog !== 'protect') setDialog(null)
  const { otherPin, adopt, ...sync } = useDiarySync()
  useEditorAhead()

  useEffect(() => diaryStore.open(), [])

  const showEntry = useCallback(() => {
    setView('entry')
    const { entry: opened } = diaryStore.state.getState()
    if (!opened) return
    // A day in sight keeps its place: it may be pressed again.
    const isInSight = (month: Date) => daysAround(month).some((day) => dayKey(day) === opened.entry_date)
    setMonth((month) => (isInSight(month ?? new Date()) ? month : dayOfKey(opened.entry_date)))
  }, [])
  const openEntry = useCallback(
    (id: string, toWrite: boolean) => void diaryStore.openEntry(id, { toWrite }).then(showEntry),
    [showEntry],
  )
  const startEntry = useCallback(
    (type: DiaryEntryType, day?: string) =>
      void diaryStore.startEntry(type, day).then((isThere) => isThere && showEntry()),
    [showEntry],
  )
  const openDay = useCallback(
    (day: string, entryId?: string) =>
      void diaryStore.openDay(day, entryId).then((isThere) => isThere && showEntry()),
    [showEntry],
  )
  const fromRoutine = useNewRequest(isOpen && loaded, showEntry)

  const customTags = useMemo(() => [...new Set(entries.flatMap(({ tags }) => tags))], [entries])
  const hasOrphans = !vault && entries.some(({ locked }) => locked)

  const today = dayKey(useNow())
  const month = useMemo(() => chosenMonth ?? dayOfKey(today)!, [chosenMonth, today])
  const { name } = useProfile().profile
  const countOf = (scope: 'year' | 'month') =>
    entries.filter(({ entry_date }) => isInScope(entry_date, scope, today)).length

  const main = () => {
    if (view === 'insights') return <Insights onOpenDay={openDay} />
    if (entry?.locked)
      return <CantOpenPanel key={entry.id} entry={entry} otherPin={otherPin} onAdopt={adopt} {...sync} />
    if (entry)
      return (
        <EntryEditor
          key={entry.id}
          entry={entry}
          state={state}
          customTags={customTags}
          isSupportHidden={calmed.has(entry.id)}
          onHideSupport={() => setCalmed(new Set([...calmed, entry.id]))}
        />
      )
    return (
      <WelcomePanel
        today={today}
        wroteToday={entries.some(({ entry_date }) => entry_date === today)}
        onStart={startEntry}
      />
    )
  }

  const diary = () => (
    <div className={styles.page}>
      <DiarySidebar
        entries={entries}
        today={today}
        openId={entry?.id}
        openDay={entry?.entry_date}
        month={month}
        onMonth={setMonth}
        onStart={startEntry}
        onOpen={openEntry}
        onDay={openDay}
      />
      <div className={`column ${styles.main}`}>
        <header className="row">
          {fromRoutine && (
            <Button
              icon={ArrowLeft}
              onClick={() => void diaryStore.flushSave().then(() => navigate('/wellness?winddown=1'))}
            >
              Back to evening routine
            </Button>
          )}
          <Segmented
            label="View"
            value={view}
            options={views}
            onChange={(next) => {
              if (next === 'insights') void diaryStore.flushSave()
              setView(next)
            }}
          />
          <span className={styles.gap} />
          <Button
            icon={FileDown}
            onClick={() => {
              void diaryStore.flushSave()
              setDialog('export')
            }}
          >
            Export
          </Button>
          {vault && (
            <>
              <IconButton icon={Settings2} label="Privacy settings" onClick={() => setDialog('privacy')} />
              <Button icon={Lock} title="Lock now" onClick={() => void diaryStore.lockDiary()}>
                Lock
              </Button>
            </>
          )}
          {!vault && !hasOrphans && (
            <Button icon={ShieldCheck} onClick={() => setDialog('protect')}>
              Protect
            </Button>
          )}
        </header>
        <Banners
          {...sync}
          hasOrphans={hasOrphans}
          // The recovery code is still being shown.
          vault={dialog === 'protect' ? null : (vault ?? null)}
          otherPin={vault ? otherPin : 'none'}
          onAdopt={adopt}
          onProtect={() => setDialog('protect')}
          onPrivacy={() => setDialog('privacy')}
        />
        {loaded && main()}
      </div>
    </div>
  )

  return (
    <>
      {vault !== undefined &&
        (isOpen ? (
          // What is asked in it goes with it.
          <ConfirmProvider>{diary()}</ConfirmProvider>
        ) : (
          <DiaryLockScreen
            notice={state.notice}
            onUnlock={diaryStore.unlock}
            onRecover={diaryStore.recover}
          />
        ))}
      {/* Outside the diary: it may lock itself while the recovery code is still being written down. */}
      <ProtectDiaryDialog
        isOpen={dialog === 'protect'}
        onClose={() => setDialog(null)}
        onCreate={diaryStore.protectDiary}
        onDone={() => {
          void unkeptCode.change(() => '')
          setDialog(null)
        }}
      />
      <DiaryExportDialog
        isOpen={dialog === 'export' && isOpen}
        onClose={() => setDialog(null)}
        onExport={async (choice) => {
          if (await exportDiary(choice, name.trim())) setDialog(null)
        }}
        counts={{ all: entries.length, year: countOf('year'), month: countOf('month') }}
        hasCurrent={entry !== null}
        today={today}
      />
      <DiaryPrivacyDialog
        isOpen={dialog === 'privacy' && isOpen && Boolean(vault)}
        autoLock={vault?.auto_lock_min || 5}
        syncedVault={otherPin !== 'none'}
        onClose={() => setDialog(null)}
        onAutoLock={diaryStore.setAutoLock}
        onChangePin={diaryStore.changePin}
        onTurnOff={() => diaryStore.turnOffProtection().then(() => setDialog(null))}
        onAdoptSynced={adopt}
      />
    </>
  )
}
