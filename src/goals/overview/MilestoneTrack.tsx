import styles from './MilestoneTrack.module.css'

type MilestoneTrackProps = {
  readonly total: number
  readonly done: number
  readonly achieved?: boolean
}

const mostSegments = 12

/** How far along the road a goal is, one piece for each milestone; many milestones share the pieces. */
export function MilestoneTrack({ total, done, achieved = false }: MilestoneTrackProps) {
  if (total === 0) return <div className={styles.track} aria-hidden="true" data-empty />
  const count = Math.min(total, mostSegments)
  const reached = Math.round((done * count) / total)
  return (
    <div className={styles.track} role="img" aria-label={`${done} of ${total} milestones done`}>
      {Array.from({ length: count }, (_, index) => (
        <span
          key={index}
          data-state={achieved || index < reached ? 'done' : index === reached ? 'current' : 'open'}
        />
      ))}
    </div>
  )
}
