import { useMemo, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { useHabits } from '@/habits/habitsStore.tsx'
import { habitIdentities } from '@/history/insights.ts'
import { yearDays } from '@/history/year.ts'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { useProfile, type Profile } from '@/settings/profile.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { EditProfileSheet } from './edit/EditProfileSheet.tsx'
import { InsightsList } from './InsightsList.tsx'
import { insightTexts } from './insightTexts.ts'
import { ProfileHero } from './ProfileHero.tsx'
import styles from './ProfilePage.module.css'
import { StoryTotals } from './StoryTotals.tsx'
import { useProfileFacts } from './useProfileFacts.ts'
import { WhyCard } from './WhyCard.tsx'
import { WithFriendsSection } from './WithFriendsSection.tsx'
import { YearRibbon } from './YearRibbon.tsx'

const nothingYet: ReturnType<typeof yearDays> = []

export function ProfilePage() {
  const navigate = useNavigate()
  const { profile: saved, updateProfile } = useProfile()
  const habits = useHabits((value) => value.allHabits)
  const { enabled: hasRewards } = useRewards()
  const { history, moodFactor, shelf } = useProfileFacts()
  const today = useNow().toDateString()
  const days = useMemo(
    () => (history ? yearDays(history.byDay, new Date(today)) : nothingYet),
    [history, today],
  )
  const insights = useMemo(
    () => insightTexts({ hours: history?.hours ?? [], habits, days, moodFactor }),
    [history, habits, days, moodFactor],
  )

  /** What is being typed shows on the page at once; friends see only what was saved. */
  const [draft, setDraft] = useState<Partial<Profile> | null>(null)
  // Only what was changed: the other members may come from another PC while the sheet is open.
  const profile = { ...saved, ...draft }
  const edit = () => setDraft({})
  const save = () => {
    const { name, bio, mission } = profile
    updateProfile({ ...draft, name: name.trim(), bio: bio.trim(), mission: mission.trim() })
    setDraft(null)
    toastSink()?.('Profile saved', 'success')
  }

  return (
    <div className={styles.page}>
      <ProfileHero
        profile={profile}
        chips={habitIdentities(habits)}
        since={history?.firstDay ?? null}
        daysActive={history?.totals.daysActive ?? 0}
        onEdit={edit}
        onSettings={() => void navigate('/settings')}
      />
      <YearRibbon days={days} onOpenDay={(day) => void navigate(`/calendar?day=${day}`)} />
      {history && <StoryTotals totals={history.totals} />}
      <div className={styles.beside}>
        <InsightsList insights={insights} />
        <WhyCard profile={profile} onEdit={edit} />
      </div>
      <WithFriendsSection
        shelf={shelf}
        onOpenMomentum={hasRewards ? () => void navigate('/momentum') : undefined}
      />
      {draft && (
        <EditProfileSheet
          profile={profile}
          onChange={(fields) => setDraft((before) => ({ ...before, ...fields }))}
          onSave={save}
          onCancel={() => setDraft(null)}
        />
      )}
    </div>
  )
}
