import { useMemo } from 'react'
import { useNavigate } from 'react-router-dom'
import { dayKey } from '@/dates/dates.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import { gardenLand, seedPacks } from '@/garden/model/packs.ts'
import { roomShopItems } from '@/garden/room/roomCatalogue.ts'
import { useGameSnapshot } from '@/garden/shell/gameSnapshots.ts'
import { isQuietHours } from '@/platform/quietHours.ts'
import { nextBadges } from '@/rewards/badges/badges.ts'
import { ActivityLog } from '../collection/activity/ActivityLog.tsx'
import type { RewardsGlance, RewardsState } from '@/rewards/rewardService.ts'
import { levelFor } from '@/rewards/rules/levels.ts'
import { savingsTarget } from '@/garden/shop/savings.ts'
import { streakFreezeId } from '@/rewards/ledger/streakFreezes.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { text } from '@/store/parsers.ts'
import { afterPaint } from '@/ui/page/afterPaint.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { CoinsCard } from './coins/CoinsCard.tsx'
import { LevelCard } from './level/LevelCard.tsx'
import styles from './MomentumPage.module.css'
import { PlacesCard } from './places/PlacesCard.tsx'
import { questBoard } from './quests/questBoard.ts'
import { QuestsCard } from './quests/QuestsCard.tsx'
import { ShowUpStreakCard } from './ShowUpStreakCard.tsx'
import { useCoinActions } from './useCoinActions.ts'
import type { useMomentumState } from './useMomentumState.ts'
import { usePlaces } from './usePlaces.ts'
import { WelcomeBackCard } from './WelcomeBackCard.tsx'

/** The day on which the card that greets after a break was closed. */
const welcomeSeen = storedValue<string>({
  key: 'momentum_welcome_seen',
  fallback: '',
  parse: text,
  plainText: true,
})

/** What stands below the first screenful. */
const LowerCards = afterPaint(() => import('./LowerCards.tsx').then((m) => m.LowerCards))

const streakFreeze = { id: streakFreezeId, name: 'Streak freeze' }

type MomentumCardsProps = Omit<ReturnType<typeof useMomentumState>, 'state'> & {
  readonly state: RewardsGlance | RewardsState
}

export function MomentumCards({ state, integrity, add, reload, showDays }: MomentumCardsProps) {
  const { ledger, balance, pace, stats } = state
  const navigate = useNavigate()
  const now = useNow(60_000)
  const today = dayKey(now)
  const quietHours = useSettings().settings.notifications.quiet
  const isFocusing = useTimer((timer) => timer.isActive)
  const [seenDay, setSeenDay] = useStored(welcomeSeen)
  const { placed, owned, garden } = usePlaces(state)
  const roomPicture = useGameSnapshot('room')
  const gardenPicture = useGameSnapshot('garden')
  const { claim, buy, isBusy } = useCoinActions({ add, reload })

  const board = useMemo(
    () => state.quests && questBoard(state.quests, ledger, today),
    [state.quests, ledger, today],
  )
  const ofToday = useMemo(() => ledger.filter(({ day }) => day === today), [ledger, today])
  const nextBadge = useMemo(
    () => (state.quests ? nextBadges(state.badges, state.stats, 1)[0] : undefined),
    [state],
  )

  const restart = ofToday.find(({ source }) => source === 'restart')

  const roomGoal = savingsTarget(
    roomShopItems.filter(({ id }) => !owned.has(id)),
    balance,
    pace,
  )
  const nextPatch = gardenLand.filter(({ n, available }) => available && n === (garden?.land ?? 0) + 1)
  const gardenGoal = savingsTarget([...seedPacks, ...nextPatch], balance, pace)

  return (
    <div className={styles.page}>
      {restart && seenDay !== today && <WelcomeBackCard entry={restart} onClose={() => setSeenDay(today)} />}
      <div className={styles.hero}>
        <LevelCard
          level={levelFor(state.xp)}
          xpToday={ofToday.reduce((sum, { xp }) => sum + xp, 0)}
          nextBadge={nextBadge}
        />
        <CoinsCard balance={balance} earnedToday={state.earnedToday} pace={pace} goal={roomGoal} />
        <ShowUpStreakCard
          streak={stats.showUpStreak}
          best={stats.bestShowUpStreak}
          freezes={state.freezes}
          pendingFreeze={state.pendingFreeze}
          activeDays={stats.activeDays}
          balance={balance}
          busy={isBusy(streakFreezeId)}
          onBuy={() => buy(streakFreeze)}
        />
      </div>
      <PlacesCard
        balance={balance}
        room={{ placed, picture: roomPicture, goal: roomGoal }}
        garden={{ status: garden, picture: gardenPicture, goal: gardenGoal }}
        focusing={isFocusing}
        quiet={isQuietHours(quietHours, now)}
        onOpenRoom={() => void navigate('/momentum/room')}
        onOpenGarden={() => void navigate('/momentum/garden')}
      />
      <div className={styles.days}>
        {board ? (
          <QuestsCard {...board} earnedToday={state.earnedToday} onClaim={claim} isBusy={isBusy} />
        ) : (
          <div className={styles.questsToCome} />
        )}
        <div className={styles.log}>
          <ActivityLog ledger={ledger} integrity={integrity} onShowDays={showDays} />
        </div>
      </div>
      {state.quests && <LowerCards state={state} owned={owned} onBuy={buy} busy={isBusy()} />}
    </div>
  )
}
