import { useCallback, useEffect, useMemo, useState, type ReactNode } from 'react'
import type { GroveStatus } from '@bridge/status.ts'
import { useAccount } from '@/account/accountStore.tsx'
import { groveStatusDefault, hasGrove, onSocialChanged, onSocialStatus, socialApi } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useStored } from '@/store/storedValue.ts'
import { useLatest } from '@/ui/page/useLatest.ts'
import { dismissedNews } from './dismissedNews.ts'
import { useGroveActions } from './groveActions.ts'
import {
  emptyGroveLists,
  GroveContext,
  type GroveValue,
  type HeldLists,
  type InboxItem,
} from './groveStore.tsx'

type Inbox = { readonly items: readonly InboxItem[]; readonly loaded: boolean }
const noInbox: Inbox = { items: [], loaded: false }

/** What was read for one account says nothing about the next one. */
type Read = { readonly of: string | null; readonly lists: HeldLists; readonly inbox: Inbox }
const nothingRead: Read = { of: null, lists: emptyGroveLists, inbox: noInbox }

/**
 * Grove looks for news every few seconds. While all is well, a look that found none changes nothing on any screen, and
 * what has changed is told by itself.
 */
function withNews(held: GroveStatus, told: GroveStatus): GroveStatus {
  const { lastRefreshedAt } = held
  const isQuiet = told.state === 'ready' && lastRefreshedAt !== null
  return isQuiet && JSON.stringify({ ...told, lastRefreshedAt }) === JSON.stringify(held) ? held : told
}

/** The status as the main process last told it; the switch in the settings is told to the main process. */
function useStatus(available: boolean, enabled: boolean) {
  const [status, hold] = useState(groveStatusDefault)
  const setStatus = useCallback((told: GroveStatus) => hold((held) => withNews(held, told)), [])
  const [loaded, setLoaded] = useState(false)
  useEffect(() => {
    if (!available) return
    void socialApi.status().then((told) => {
      setStatus(told)
      setLoaded(true)
    })
    return onSocialStatus(setStatus)
  }, [available, setStatus])
  useEffect(() => {
    if (!available) return
    let isCurrent = true
    void socialApi.setEnabled(enabled).then((told) => {
      if (isCurrent) setStatus(told)
    })
    return () => {
      isCurrent = false
    }
  }, [available, enabled, setStatus])
  return { status, setStatus, loaded }
}

export function GroveProvider({ children }: { readonly children: ReactNode }) {
  const account = useAccount()
  const available = hasGrove() && account.available
  const { settings, updateSettings } = useSettings()
  const enabled = available && settings.grove.enabled !== false
  const { status: told, setStatus, loaded } = useStatus(available, enabled)
  const status = enabled ? told : groveStatusDefault
  const isPausedElsewhere = status.state === 'paused'
  useEffect(() => {
    if (isPausedElsewhere) updateSettings(({ grove }) => ({ grove: { ...grove, enabled: false } }))
  }, [isPausedElsewhere, updateSettings])
  const userId = status.me?.userId ?? null
  const latestUser = useLatest(userId)

  const [busy, setBusy] = useState(false)
  const [read, setRead] = useState(nothingRead)
  const { lists, inbox } = userId !== null && read.of === userId ? read : nothingRead
  const keep = useCallback(
    (of: string | null, part: Partial<Read>) => {
      if (of === latestUser.current)
        setRead((known) => ({ ...(known.of === of ? known : nothingRead), ...part, of }))
    },
    [latestUser],
  )

  const reloadLists = useCallback(
    ({ fresh = false }: { readonly fresh?: boolean } = {}) => {
      const of = latestUser.current
      return socialApi.grove(fresh ? undefined : { cached: true }).then((answer) => {
        if (!answer.ok) return answer
        const { following, followers, requests, blocked, cachedAt } = answer
        keep(of, { lists: { following, followers, requests, blocked, cachedAt, loaded: true } })
        return answer
      })
    },
    [keep, latestUser],
  )
  const reloadInbox = useCallback(() => {
    const of = latestUser.current
    return socialApi.inbox().then((answer) => {
      if (answer.ok) keep(of, { inbox: { items: answer.items, loaded: true } })
    })
  }, [keep, latestUser])

  useEffect(() => {
    if (userId === null) return
    void reloadLists()
    void reloadInbox()
    return onSocialChanged(({ parts }) => {
      if (parts.includes('grove')) void reloadLists()
      if (parts.includes('inbox')) void reloadInbox()
    })
  }, [userId, status.lastRefreshedAt, reloadLists, reloadInbox])

  const [dismissed] = useStored(dismissedNews)
  const news = useMemo(() => inbox.items.filter(({ id }) => !dismissed.includes(id)), [inbox, dismissed])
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
      lists,
      inbox: news,
      inboxLoaded: inbox.loaded,
    }),
    [actions, available, enabled, account.status.signedIn, status, busy, loaded, lists, news, inbox],
  )
  return <GroveContext value={value}>{children}</GroveContext>
}
