import type { OfferedQuest } from '@/rewards/quests/quests.ts'
import { Card } from '@/ui/controls/Card.tsx'
import { Sparkles, Star } from '@/ui/icons/icons.tsx'
import { SectionHeading } from '../PageSection.tsx'
import { QuestRow, type QuestListProps } from './QuestRow.tsx'
import styles from './QuestsCard.module.css'

type QuestsCardProps = QuestListProps & {
  readonly daily: readonly OfferedQuest[]
  readonly weekly: readonly OfferedQuest[]
}

export function QuestsCard({ daily, weekly, ...list }: QuestsCardProps) {
  const rows = (quests: readonly OfferedQuest[]) => (
    <ul>
      {quests.map((quest) => (
        <QuestRow key={quest.key} quest={quest} {...list} />
      ))}
    </ul>
  )
  return (
    <Card as="section" padding="lg" aria-label="Quests" className={styles.card}>
      <SectionHeading icon={Sparkles} title="Today's quests" note="New ones every morning" />
      {rows(daily)}
      <SectionHeading
        icon={Star}
        title={weekly.length === 1 ? 'Mission this week' : 'Missions this week'}
        note="Resets on Monday"
      />
      {rows(weekly)}
    </Card>
  )
}
