import { useEffect, useEffectEvent } from 'react'
import type { SocialNotice } from '@bridge/grove.ts'
import { onSocialChanged } from '@/platform/index.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { sharedGoalText } from './groveInboxText.ts'

/** Tells once what others did to the goals that the user shares with them. */
export function useSharedGoalNotices(): void {
  const toast = useToast()
  const show = useEffectEvent((notices: readonly SocialNotice[]) => {
    for (const notice of notices) toast?.showToast(sharedGoalText(notice), 'info')
  })
  useEffect(() => onSocialChanged((change) => show(change.notices ?? [])), [])
}
