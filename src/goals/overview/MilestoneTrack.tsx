import type { CSSProperties } from 'react'
import { countLabel } from '@/dates/dates.ts'
import type { GoalListRow } from '../goal.ts'
import styles from './MilestoneTrack.module.css'

type MilestoneTrackProps = {
  readonly goal: Pick<GoalListRow, 'progress' | 'total_phases' | 'completed_phases'>
}

const mostSegments = 12

/**
 * How far along the road a goal is, one piece for each milestone; many milestones share the pieces. The piece after the
 * reached ones is filled as far as the goal's progress goes beyond them.
 */
export function MilestoneTrack({ goal }: MilestoneTrackProps) {
  const { progress, total_phases: total, completed_phases: done } = goal
  const count = Math.min(total, mostSegments) || 1
  const reached = progress === 1 ? count : Math.round((done * count) / (total || 1))
  const share = (index: number) =>
    index < reached ? 1 : index === reached ? Math.min(1, Math.max(0, progress * count - reached)) : 0
  return (
    <div className={styles.track} role="img" aria-label={`${done} of ${countLabel(total, 'milestone')} done`}>
      {Array.from({ length: count }, (_, index) => (
        <span key={index} style={{ '--share': share(index) } as CSSProperties} />
      ))}
    </div>
  )
}
