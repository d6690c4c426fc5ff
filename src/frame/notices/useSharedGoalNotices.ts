import { useEffect, useEffectEvent } from 'react'
import type { SocialNotice } from '@bridge/grove.ts'
import { quotedTitle } from '@/dates/dates.ts'
import { onSocialChanged } from '@/platform/index.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'

export function sharedGoalText(notice: SocialNotice): string | null {
  const goal = quotedTitle(notice.title || 'a shared goal')
  switch (notice.type) {
    case 'removed':
      return `You were removed from ${goal}. It is no longer on this PC.`
    case 'ended':
      return `${goal} is no longer shared. Open it to keep a copy.`
    case 'owner':
      return notice.mine
        ? `You are now the owner of ${goal}.`
        : `${notice.ownerName || 'Someone'} is now the owner of ${goal}.`
    default:
      return null
  }
}

/** Tells once what others did to the goals that the user shares with them. */
export function useSharedGoalNotices(): void {
  const toast = useToast()
  const show = useEffectEvent((notices: readonly SocialNotice[]) => {
    for (const notice of notices) {
      const text = sharedGoalText(notice)
      if (text) toast?.showToast(text, 'info')
    }
  })
  useEffect(() => onSocialChanged((change) => show(change.notices ?? [])), [])
}
