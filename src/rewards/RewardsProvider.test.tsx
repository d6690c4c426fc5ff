// @vitest-environment happy-dom
import { cleanup, renderHook, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { openLedgerAppender } from './ledger/ledgerService.ts'
import { RewardsProvider } from './RewardsProvider.tsx'
import { rewardService } from './rewardService.ts'
import { useRewards } from './rewardsStore.tsx'

afterEach(cleanup)

test(
  'what is earned, spent and seen anywhere shows without being asked for',
  { timeout: 30_000 },
  async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    const database = await openPageDatabase()
    const wrapper = ({ children }: { readonly children: ReactNode }) => (
      <SettingsProvider>
        <ToastProvider>
          <RewardsProvider>{children}</RewardsProvider>
        </ToastProvider>
      </SettingsProvider>
    )
    const { result } = renderHook(useRewards, { wrapper })
    const version = () => result.current.version
    const shows = (balance: number, unseenBadges: number) =>
      waitFor(() => expect(result.current).toMatchObject({ balance, unseenBadges }), { timeout: 10_000 })
    await waitFor(() => expect(version()).toBeGreaterThan(0))

    await (
      await openLedgerAppender()
    ).append({ day: '2026-01-01', source: 'quest', source_id: 'q', coins: 50 })
    await shows(50, 0)
    await rewardService.buy({ id: 'lamp', name: 'Lamp', price: 20 }, async () => [])
    await shows(30, 0)

    const before = version()
    const now = new Date().toISOString()
    await database.query("INSERT INTO notes (id, title, created_at, updated_at) VALUES ('n', 'Plan', ?, ?)", [
      now,
      now,
    ])
    await shows(30, 1)
    expect(version()).toBeGreaterThan(before)
    await rewardService.markBadgesSeen()
    await shows(30, 0)

    await new Promise((resolve) => setTimeout(resolve, 500))
    const settled = version()
    await new Promise((resolve) => setTimeout(resolve, 1500))
    expect(version()).toBe(settled)
  },
)
