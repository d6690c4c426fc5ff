import { lazy, Suspense, useCallback, useEffect, useMemo, useRef, useState, type ReactNode } from 'react'
import type { AccountStatus, SyncStatus } from '@bridge/status.ts'
import {
  accountsAvailable,
  authApi,
  newId,
  offlineSyncStatus,
  onAuthChanged,
  onNeedsDecision,
  onSyncStatus,
  openRoute,
  signedOutStatus,
  syncApi,
} from '@/platform/index.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { useLatest } from '@/ui/page/useLatest.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { AccountContext, type AccountValue, type AccountView, type SignOutAnswer } from './accountStore.tsx'
import { decideWithQuestions } from './otherData.ts'
import { signOutWithQuestions } from './signOut.ts'
import { useFreshReturn } from './sync/useFreshReturn.ts'

const AccountSheet = lazy(() => import('./sheet/AccountSheet.tsx'))

/** Who should be signed in here: a session that the server has ended does not change that. */
const signedInAs = storedValue<string | null>({
  key: 'account-signed-in-as',
  fallback: null,
  parse: (stored) => (typeof stored === 'string' ? stored : null),
})

/** How the account and sync stand, as the main process last told. */
function useStatuses() {
  const [account, setAccount] = useState<AccountStatus | null>(null)
  const [sync, setSync] = useState(offlineSyncStatus)
  const [available, setAvailable] = useState(false)
  useEffect(() => {
    void authApi.status().then(setAccount)
    void syncApi.status().then(setSync)
    void accountsAvailable().then(setAvailable)
    const stops = [onAuthChanged(setAccount), onSyncStatus(setSync)]
    return () => stops.forEach((stop) => stop())
  }, [])
  return { account, setAccount, sync, setSync, available }
}

/** A server can end a session, after a new password for example. The person then hears of it, and not just of silence. */
function useEndedSession(account: AccountStatus | null) {
  const [expected, expect] = useStored(signedInAs)
  const [isLeaving, setIsLeaving] = useState(false)
  useEffect(() => {
    if (account?.signedIn) expect(account.email)
  }, [account, expect])

  const leave = useCallback(
    async (work: () => Promise<SignOutAnswer>) => {
      setIsLeaving(true)
      const answer = await work()
      if (answer.ok) expect(null)
      setIsLeaving(false)
      return answer
    },
    [expect],
  )
  const isEnded = account !== null && !account.signedIn && !isLeaving
  return { endedFor: isEnded ? expected : null, leave, letBe: useCallback(() => void expect(null), [expect]) }
}

/** Asks once, however often it is told to, and by itself only after the account sheet: a press there is meant for that. */
function useDecision(setSync: (status: SyncStatus) => void, isSheetOpen: boolean) {
  const confirm = useConfirm()
  const { run } = useInFlight()
  const askDecision = useCallback(
    (email?: string | null) =>
      run(async () => {
        const status = await decideWithQuestions(confirm, email || 'this account')
        if (status) setSync(status)
      }),
    [confirm, run, setSync],
  )
  /** As after the last start, when nobody was here to be told. */
  const mayWait = useRef(true)
  useEffect(() => {
    if (isSheetOpen) return onNeedsDecision(() => (mayWait.current = true))
    if (mayWait.current)
      void syncApi.status().then(({ needsDecision, email }) => {
        if (needsDecision) void askDecision(email)
      })
    mayWait.current = false
    return onNeedsDecision(({ email }) => void askDecision(email))
  }, [askDecision, isSheetOpen])
  return askDecision
}

const goToSyncSettings = (row = 'account') => openRoute(`/settings?row=${row}`)

export function AccountProvider({ children }: { readonly children: ReactNode }) {
  const { account, setAccount, sync, setSync, available } = useStatuses()
  const { endedFor, leave, letBe } = useEndedSession(account)
  const [sheet, setSheet] = useState<{ readonly view: AccountView; readonly key: string } | null>(null)
  const askDecision = useDecision(setSync, sheet !== null)
  useFreshReturn(sync)
  const [syncBusy, setSyncBusy] = useState(false)
  const confirm = useConfirm()
  const showToast = useToast()?.showToast
  const status = account ?? signedOutStatus
  const latest = useLatest({ syncIsOn: status.signedIn && sync.state !== 'off' && !sync.needsDecision })

  const openAccount = useCallback((view: AccountView = 'auto') => setSheet({ view, key: newId() }), [])
  const signOut = useCallback(
    () =>
      leave(() =>
        signOutWithQuestions({
          syncIsOn: latest.current.syncIsOn,
          confirm,
          showToast,
          openPassphrase: () => goToSyncSettings('diary-sync'),
          take: (told) => {
            if (told.account) setAccount(told.account)
            if (told.sync) setSync(told.sync)
          },
        }),
      ),
    [leave, latest, confirm, showToast, setAccount, setSync],
  )
  const syncNow = useCallback(async () => {
    setSyncBusy(true)
    const told = await syncApi.now()
    setSync(told)
    setSyncBusy(false)
    return told
  }, [setSync])

  const value = useMemo<AccountValue>(
    () => ({
      available,
      status,
      endedFor: available ? endedFor : null,
      syncStatus: sync,
      syncBusy,
      openAccount,
      signOut,
      staySignedOut: letBe,
      syncNow,
      askDecision: (email) => void askDecision(email),
      goToSyncSettings,
    }),
    [available, status, endedFor, sync, syncBusy, openAccount, signOut, letBe, syncNow, askDecision],
  )

  return (
    <AccountContext value={value}>
      {children}
      {sheet && (
        <Suspense>
          <AccountSheet
            key={sheet.key}
            initialView={sheet.view}
            status={status}
            onClose={() => setSheet(null)}
            onSignOut={signOut}
          />
        </Suspense>
      )}
    </AccountContext>
  )
}
