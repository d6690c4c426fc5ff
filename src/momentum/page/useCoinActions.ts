import { countLabel } from '@/dates/dates.ts'
import { Refusal } from '@/platform/refusal.ts'
import type { AppendedEntry } from '@/rewards/ledger/ledgerEntry.ts'
import type { OfferedQuest } from '@/rewards/quests/quests.ts'
import { buyItem } from '@/garden/shop/buyItem.ts'
import { rewardService } from '@/rewards/rewardService.ts'
import { playCue } from '@/sound/cues.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'

type CoinActions = {
  readonly claim: (quest: OfferedQuest, value: number) => void
  readonly buy: (item: { readonly id: string; readonly name: string }) => void
  /** Whether anything is being claimed or bought, or one quest or item. */
  readonly isBusy: (key?: string) => boolean
}

export function useCoinActions({
  add,
  reload,
}: {
  readonly add: (entry: AppendedEntry) => void
  readonly reload: () => Promise<void>
}): CoinActions {
  const toast = useToast()
  const { run, isBusy } = useInFlight()

  return {
    isBusy,
    claim: (quest, value) =>
      void run(async () => {
        const entry = await rewardService.claimQuest(quest, value)
        // The page showed what is not so any more.
        if (!entry) return reload()
        add(entry)
        playCue('coin')
        const xp = `+${entry.xp} XP`
        toast?.showToast(
          entry.coins > 0
            ? `Quest done: +${countLabel(entry.coins, 'coin')}, ${xp}`
            : `Quest done: ${xp} (daily coin limit reached)`,
          'success',
        )
      }, quest.key).catch(() => undefined),
    buy: ({ id, name }) =>
      void run(async () => {
        const entry = await buyItem(id)
        if (!entry) throw new Error('The purchase was not written.')
        add(entry)
        toast?.showToast(`Bought: ${name}`, 'success')
      }, id).catch((error: unknown) => {
        toast?.showToast(error instanceof Refusal ? error.message : 'Could not buy that.', 'info')
      }),
  }
}
