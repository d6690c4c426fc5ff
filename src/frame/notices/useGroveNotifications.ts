import { useEffect, useEffectEvent, useMemo, useRef } from 'react'
import { useNavigate } from 'react-router-dom'
import { useGoals } from '@/goals/goalsStore.tsx'
import { useGrove, type InboxItem } from '@/friends/groveStore.tsx'
import { notifyUser } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { groveInboxText } from './groveInboxText.ts'
import type { GroveNotifications } from '../header/notifications.ts'

/** A desktop notice for each request or invite that arrives while the application is open. */
function useGroveNotices(isReady: boolean, inbox: readonly InboxItem[]): void {
  const { settings } = useSettings()
  const seen = useRef<ReadonlySet<string> | null>(null)
  const onInbox = useEffectEvent((items: readonly InboxItem[]) => {
    const asking = items.filter(({ kind }) => kind === 'request' || kind === 'invite')
    const known = seen.current
    seen.current = new Set([...(known ?? []), ...asking.map(({ id }) => id)])
    // What waited before the first look is no news.
    if (!known || settings.grove.nativeNotify !== true) return
    for (const item of asking) {
      if (!known.has(item.id))
        notifyUser({ title: 'Pellmora Grove', body: groveInboxText(item), route: '/grove' })
    }
  })
  useEffect(() => {
    if (isReady) onInbox(inbox)
    else seen.current = null
  }, [isReady, inbox])
}

/** What the bell shows of Grove; null until it is set up. */
export function useGroveNotifications(): GroveNotifications | null {
  const grove = useGrove()
  const refreshGoals = useGoals((value) => value.refreshGoals)
  const navigate = useNavigate()
  const isSetUp = grove.available && grove.enabled && grove.me !== null
  useGroveNotices(isSetUp && grove.inboxLoaded, grove.inbox)

  return useMemo(() => {
    if (!isSetUp) return null
    return {
      items: grove.inbox,
      offline: grove.status.state === 'offline',
      busy: grove.busy,
      onRespond: async (item, accept) =>
        'userId' in item ? grove.respondTo({ userId: item.userId, name: item.name }, accept) : { ok: false },
      onOpen(item) {
        if (item.kind === 'goal') {
          void grove.dismissInbox(item)
          void navigate(`/goals/${item.notice.itemId}`)
          return
        }
        const isHabit = item.kind === 'invite' && item.itemKind === 'habit'
        void navigate(isHabit ? `/habits?invite=${encodeURIComponent(item.itemId)}` : '/grove')
      },
      async onAccept(item) {
        if (item.kind !== 'invite') return
        const { ok } = await grove.acceptGoalInvite(item)
        if (!ok) return
        await refreshGoals()
        void navigate(`/goals/${item.itemId}`)
      },
      onDecline: async (item) => (item.kind === 'invite' ? grove.declineInvite(item) : { ok: false }),
      onDismiss: (item) => void grove.dismissInbox(item),
    }
  }, [isSetUp, grove, refreshGoals, navigate])
}
