import { useCallback, useEffect, useMemo, useState, type ReactNode } from 'react'
import { useAccount } from '@/account/accountStore.tsx'
import { groveStatusDefault, hasGrove, onSocialChanged, onSocialStatus, socialApi } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useGroveActions } from './groveActions.ts'
import {
  emptyGroveLists,
  GroveContext,
  type GroveValue,
  type HeldLists,
  type InboxItem,
} from './groveStore.tsx'

const noInbox = { items: [] as readonly InboxItem[], loaded: false }

/** The status as the main process last told it; the switch in the settings is told to the main process. */
function useStatus(available: boolean, enabled: boolean) {
  const [status, setStatus] = useState(groveStatusDefault)
  const [loaded, setLoaded] = useState(false)
  useEffect(() => {
    if (!available) return
    void socialApi.status().then((told) => {
      setStatus(told)
      setLoaded(true)
    })
    return onSocialStatus(setStatus)
  }, [available])
  useEffect(() => {
    if (!available) return
    let isCurrent = true
    void socialApi.setEnabled(enabled).then((told) => {
      if (isCurrent) setStatus(told)
    })
    return () => {
      isCurrent = false
    }
  }, [available, enabled])
  return { status, setStatus, loaded }
}

export function GroveProvider({ children }: { readonly children: ReactNode }) {
  const account = useAccount()
  const available = hasGrove() && account.available
  const { settings } = useSettings()
  const enabled = available && settings.grove.enabled !== false
  const { status: told, setStatus, loaded } = useStatus(available, enabled)
  const status = enabled ? told : groveStatusDefault
  const isReady = status.me !== null

  const [busy, setBusy] = useState(false)
  const [lists, setLists] = useState<HeldLists>(emptyGroveLists)
  const [inbox, setInbox] = useState(noInbox)

  const reloadLists = useCallback(
    ({ fresh = false }: { readonly fresh?: boolean } = {}) =>
      socialApi.grove(fresh ? undefined : { cached: true }).then((answer) => {
        if (!answer.ok) return answer
        const { following, followers, requests, blocked, cachedAt } = answer
        setLists({ following, followers, requests, blocked, cachedAt, loaded: true })
        return answer
      }),
    [],
  )
  const reloadInbox = useCallback(
    () =>
      socialApi.inbox().then((answer) => {
        if (answer.ok) setInbox({ items: answer.items, loaded: true })
      }),
    [],
  )

  useEffect(() => {
    if (!isReady) return
    void reloadLists()
    void reloadInbox()
    return onSocialChanged(({ parts }) => {
      if (parts.includes('grove')) void reloadLists()
      if (parts.includes('inbox')) void reloadInbox()
    })
  }, [isReady, status.lastRefreshedAt, reloadLists, reloadInbox])

  const actions = useGroveActions({ status, setStatus, setBusy, reloadLists, reloadInbox })
  const value = useMemo<GroveValue>(
    () => ({
      ...actions,
      available,
      enabled,
      signedIn: account.status.signedIn,
      status,
      me: status.me,
      busy,
      loaded,
      lists: isReady ? lists : emptyGroveLists,
      inbox: isReady ? inbox.items : noInbox.items,
      inboxLoaded: isReady && inbox.loaded,
    }),
    [actions, available, enabled, account.status.signedIn, status, busy, loaded, isReady, lists, inbox],
  )
  return <GroveContext value={value}>{children}</GroveContext>
}
