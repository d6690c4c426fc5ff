import { useMemo } from 'react'
import type { GroveStatus, ServiceResult } from '@bridge/status.ts'
import { groveStatusDefault, socialApi } from '@/platform/index.ts'
import { useProfile } from '@/settings/profile.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { changeWithUndo } from '@/store/takeBack.ts'
import { useConfirm, type ConfirmOptions } from '@/ui/dialogs/confirm.tsx'
import { useLatest } from '@/ui/page/useLatest.ts'
import { toastSink, type ToastType } from '@/ui/toasts/toastSink.ts'
import { rememberDismissed } from './dismissedNews.ts'
import { groveAvatarFor } from './groveAvatar.ts'
import type { Answer, GroveActions } from './groveStore.tsx'
import { leafSent, leafTargetToday, rememberLeaf } from './leafMemory.ts'

const didNotWork = 'That did not work. Try again in a moment.'

const questions = {
  rotate: {
    title: 'Rotate your grove code?',
    body: 'Your current code stops working right away. People who already grow with you stay. You can rotate up to 5 times a day.',
    confirmLabel: 'Rotate code',
    cancelLabel: 'Keep this code',
  },
  forget: {
    title: 'Delete your Grove data?',
    body: 'This removes your card, grove code and the people you grow with from the cloud. Friends can no longer find you. Shared goals that you own pass to a partner or end, and you keep a copy; those of friends leave this PC. Your own tasks, goals and habits stay.',
    confirmLabel: 'Delete my Grove data',
    cancelLabel: 'Keep my Grove',
    tone: 'danger',
    typeToConfirm: 'delete',
  },
  remove: (name: string) => ({
    title: `Remove ${name} from your grove?`,
    body: `${name} stops seeing your card. They can ask again, and you can say no.`,
    confirmLabel: 'Remove from your grove',
    cancelLabel: 'Keep them',
  }),
  block: (name: string) => ({
    title: `Block ${name}?`,
    body: `${name} disappears from your grove and can no longer find you or see your card. They are not told. A goal or habit that you two share goes on, with your name and picture, until one of you leaves it. You can unblock them in Settings.`,
    confirmLabel: 'Block',
    cancelLabel: 'Not now',
    tone: 'danger' as const,
  }),
} satisfies Record<string, ConfirmOptions | ((name: string) => ConfirmOptions)>

const say = (message: string, type: ToastType = 'success') => void toastSink()?.(message, type)
const cancelled = { ok: false, cancelled: true } as const

type Held = {
  readonly status: GroveStatus
  readonly setStatus: (status: GroveStatus) => void
  readonly setBusy: (busy: boolean) => void
  readonly reloadLists: GroveActions['reloadLists']
  readonly reloadInbox: () => Promise<void>
}

/** The actions stay the same functions for as long as the provider lives. */
export function useGroveActions(held: Held): GroveActions {
  const confirm = useConfirm()
  const { profile } = useProfile()
  const { updateSettings } = useSettings()
  const latest = useLatest({ ...held, confirm, profile, updateSettings })

  return useMemo(() => {
    /** Shows that something is under way, and what has become of the card afterwards. */
    async function busily<Result extends ServiceResult>(work: () => Promise<Result>): Promise<Result> {
      latest.current.setBusy(true)
      try {
        const answer = await work()
        if (answer.ok) latest.current.setStatus(await socialApi.status())
        return answer
      } finally {
        latest.current.setBusy(false)
      }
    }

    function told<Result extends ServiceResult>(
      answer: Result,
      success: string | ((answer: Extract<Result, { ok: true }>) => string),
      failure = didNotWork,
    ): Result {
      if (answer.ok)
        say(typeof success === 'string' ? success : success(answer as Extract<Result, { ok: true }>))
      else say(answer.error.message || failure, 'error')
      return answer
    }

    const ask = (options: ConfirmOptions) => latest.current.confirm(options)

    async function pauseGrove(): Promise<void> {
      const hasCard = latest.current.status.me !== null
      const answer = await busily(socialApi.pause)
      // Switched off, nothing would try again: so the promise is only made when it holds.
      if (!answer.ok || (hasCard && !(answer.findable && answer.snapshot))) {
        say(
          (!answer.ok && answer.error.message) ||
            'Grove could not be paused: friends can still find you. Connect and try again.',
          'error',
        )
        return
      }
      latest.current.updateSettings(({ grove }) => ({ grove: { ...grove, enabled: false } }))
      say('Grove is paused. Nobody can find you. Turn on Use Grove to come back.', 'info')
    }

    const rotateCode = () => busily(socialApi.rotateCode)

    return {
      startGrove: (displayName, avatar = groveAvatarFor(latest.current.profile)) =>
        busily(() => socialApi.startGrove({ displayName: displayName.trim(), avatar })),
      saveMe: (change) => busily(() => socialApi.saveMe(change)),
      rotateCode,
      refresh: async () => {
        const status = (await socialApi.refresh()) ?? groveStatusDefault
        latest.current.setStatus(status)
        return status
      },
      copyCode: async () => {
        const code = latest.current.status.me?.codeText
        if (!code) return false
        try {
          await navigator.clipboard.writeText(code)
          say('Grove code copied')
          return true
        } catch {
          say('Could not copy. Select the code and press Ctrl+C.', 'info')
          return false
        }
      },
      rotateWithConfirm: async () => {
        if (!(await ask(questions.rotate))) return false
        return told(await rotateCode(), 'You have a new grove code', 'Could not rotate the code.').ok
      },
      pauseGrove,
      deleteWithConfirm: async () => {
        let wantsPause = false
        const alternative = { label: 'Pause Grove instead', onSelect: () => (wantsPause = true) }
        const isSure = await ask({ ...questions.forget, alternative })
        if (wantsPause) {
          await pauseGrove()
          return { ok: true, paused: true }
        }
        if (!isSure) return cancelled
        const failure = 'Could not delete your Grove data. Try again in a moment.'
        return told(await busily(socialApi.forgetMe), 'Your Grove data is deleted.', failure)
      },

      dismissInbox: async (item) => {
        const answer = await socialApi.markSeen(
          item.kind === 'leaf' ? { leafIds: [item.leafId] } : { eventIds: [item.id] },
        )
        if (!answer.ok) return answer
        rememberDismissed(item)
        await latest.current.reloadInbox()
        return answer
      },
      reloadLists: (options) => latest.current.reloadLists(options),

      growWith: async ({ userId, name }) =>
        told(await busily(() => socialApi.growWith(userId)), ({ status }) =>
          status === 'accepted'
            ? `You're growing with ${name} now.`
            : `Requested. ${name} will see it the next time they open Pellmora.`,
        ),
      respondTo: async ({ userId, name }, accept) =>
        told(
          await busily(() => socialApi.respond(userId, accept)),
          accept ? `${name} can see your card now.` : 'Okay. They will not be told.',
        ),
      stopGrowingWith: async ({ userId, name }) => {
        let answer: Answer = { ok: false }
        const orThrow = async (work: () => Promise<ServiceResult>) => {
          answer = await busily(work)
          if (!answer.ok) throw new Error(answer.error?.message)
        }
        try {
          await changeWithUndo({
            change: () => orThrow(() => socialApi.stopGrowingWith(userId)),
            restore: () => orThrow(() => socialApi.growWith(userId)),
            message: `You stopped growing with ${name}.`,
            restoredMessage: `You're growing with ${name} again, or they have been asked.`,
          })
          return { ok: true }
        } catch {
          say(answer.error?.message || didNotWork, 'error')
          return answer
        }
      },
      removeFollower: async ({ userId, name }) => {
        if (!(await ask(questions.remove(name)))) return cancelled
        return told(
          await busily(() => socialApi.removeFollower(userId)),
          `${name} is no longer growing with you.`,
        )
      },
      blockPerson: async ({ userId, name }) => {
        if (!(await ask(questions.block(name)))) return cancelled
        return told(await busily(() => socialApi.block(userId)), `${name} is blocked.`)
      },
      unblockPerson: async ({ userId, name }) =>
        told(
          await busily(() => socialApi.unblock(userId)),
          `${name} is unblocked. They can find you with your code again.`,
        ),

      sendLeaf: async ({ userId }, word, { kind = 'profile', targetId = leafTargetToday() } = {}) => {
        if (leafSent(userId, kind, targetId)) return { ok: true, state: 'already' }
        const answer = await socialApi.sendLeaf({ to: userId, kind, targetId, word })
        if (!answer.ok) {
          say(answer.error.message || 'The leaf could not be sent. Try again in a moment.', 'error')
          return answer
        }
        rememberLeaf(userId, kind, targetId)
        return { ok: true, state: answer.queued ? 'queued' : 'sent' }
      },

      declineInvite: async ({ itemId }) =>
        told(await busily(() => socialApi.respondInvite(itemId, false)), 'Okay. They will not be told.'),
      acceptGoalInvite: async ({ itemId, title }) =>
        told(await busily(() => socialApi.respondInvite(itemId, true)), `You joined “${title}”.`),
    }
  }, [latest])
}
