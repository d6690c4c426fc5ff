import type { NextBadge } from '@/rewards/badges/badges.ts'
import { LevelEmblem } from '@/rewards/emblems/LevelEmblem.tsx'
import type { LevelInfo } from '@/rewards/rules/levels.ts'
import { Card } from '@/ui/controls/Card.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { Sparkles, Trophy } from '@/ui/icons/icons.tsx'
import styles from './LevelCard.module.css'

type LevelCardProps = {
  readonly level: LevelInfo
  readonly xpToday?: number
  readonly nextBadge?: NextBadge | undefined
}

export function LevelCard({ level, xpToday = 0, nextBadge }: LevelCardProps) {
  return (
    <Card as="section" padding="lg" aria-label="Your level" className={`row ${styles.card}`}>
      <LevelEmblem level={level.level} progress={level.progress} />
      <div className={`grow ${styles.words}`}>
        <p className="hint">You are a</p>
        <h2>{level.title}</h2>
        <ProgressBar value={level.progress} label={`Progress to ${level.nextTitle}`} />
        <p className={`hint ${styles.missing}`}>
          {level.need - level.into} XP to <b>{level.nextTitle}</b>. You have {level.xp} XP in total.
        </p>
        <div className={`wrap ${styles.chips}`}>
          <Pill icon={Sparkles}>Today +{xpToday} XP</Pill>
          {nextBadge && (
            <Pill icon={Trophy} title={nextBadge.badge.name}>
              Next badge: {nextBadge.badge.name}{' '}
              <b>
                {nextBadge.progress.value}/{nextBadge.progress.target}
              </b>
            </Pill>
          )}
        </div>
      </div>
    </Card>
  )
}
