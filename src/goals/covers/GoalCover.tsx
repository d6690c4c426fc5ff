import { useMemo } from 'react'
import { classes } from '@/ui/page/classes.ts'
import { isCoverMark, resolveGoalCover, type CoveredGoal, type CoverValue } from './coverPresets.ts'
import { useWholeCover } from './coverPictures.ts'
import styles from './GoalCover.module.css'
import { GoalCoverArt } from './GoalCoverArt.tsx'

type GoalCoverProps = {
  readonly goal: CoveredGoal
  /** Drawn in place of the goal's own cover. */
  readonly value?: CoverValue
  readonly className?: string
}

/** The goal's banner: its own picture or a drawn landscape. Fills the box it stands in. */
export function GoalCover({ goal, value, className }: GoalCoverProps) {
  const { id, title } = goal
  const { cover: stored, cover_pos } = value ?? goal
  const cover = useWholeCover(id, stored)
  // Pictures are long texts, and a page shows many of them.
  const drawn = useMemo(
    () => resolveGoalCover({ id, title, cover, cover_pos } as CoveredGoal),
    [id, title, cover, cover_pos],
  )
  if (cover === undefined && isCoverMark(stored))
    return <div className={classes(styles.picture, className)} />
  if (drawn.kind === 'preset') return <GoalCoverArt id={drawn.id} className={className} />
  return (
    <img
      src={drawn.src}
      alt=""
      aria-hidden="true"
      draggable={false}
      className={classes(styles.picture, className)}
      style={{ objectPosition: `50% ${drawn.pos}%` }}
    />
  )
}
