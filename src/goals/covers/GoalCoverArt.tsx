/*
 * Draws one landscape as a decorative SVG that fills its box, cropping what does not fit. It is
 * memoised, so a parent that renders again with the same id and class does not draw the scene
 * anew.
 */
import { memo } from 'react'
import { classes } from '@/ui/page/classes.ts'
import { coverSceneId } from './coverPresets.ts'
import { coverScenes } from './coverScenes.ts'
import styles from './GoalCoverArt.module.css'
import { sceneHeight, sceneWidth } from './landforms.ts'

type GoalCoverArtProps = {
  /** One of the scenes; anything else draws the mountains. */
  readonly id: string
  readonly className?: string | undefined
}

export const GoalCoverArt = memo(function GoalCoverArt({ id, className }: GoalCoverArtProps) {
  // The id is checked before the lookup, so a text like "constructor" never reaches the record,
  // where it would find an inherited property.
  const Scene = coverScenes[coverSceneId(id) ?? 'mountain']
  return (
    <svg
      className={classes(styles.art, className)}
      viewBox={`0 0 ${sceneWidth} ${sceneHeight}`}
      preserveAspectRatio="xMidYMid slice"
      aria-hidden="true"
      focusable="false"
    >
      <Scene />
    </svg>
  )
})
