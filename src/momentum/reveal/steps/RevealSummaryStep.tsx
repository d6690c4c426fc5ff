/*
 * Puts all steps of a reveal on one page, without timers or cues: a line each for streak and XP,
 * then the badges in a single grid.
 */
import { beatBadges, type RevealBeat } from '../planReveal.ts'
import { BadgeGrid } from './BadgeGrid.tsx'
import styles from './RevealSteps.module.css'

/** Everything at once, for who asked for less motion. */
export function RevealSummaryStep({ beats }: { readonly beats: readonly RevealBeat[] }) {
  // Joins badges with a step of their own and those of the shared step, so three crates and two
  // others make a grid of five.
  const badges = beats.flatMap(beatBadges)
  return (
    <div className={styles.list}>
      {beats.map((beat) => {
        // A plan holds at most one streak and one gain, so fixed keys stay unique.
        if (beat.type === 'streak')
          return (
            <p key="streak" className={styles.line}>
              <b>{beat.streak}</b> {beat.streak === 1 ? 'day' : 'days'} in a row.
            </p>
          )
        if (beat.type === 'xp')
          return (
            <p key="xp" className={styles.line}>
              <b>+{beat.gain} XP</b>
              {beat.levelUp && (
                <>
                  , you reached <b>{beat.after.title}</b> (level {beat.after.level})
                </>
              )}
              .
            </p>
          )
        // Badge steps have no line here, as the grid below shows them.
        return null
      })}
      {badges.length > 0 && <BadgeGrid badges={badges} />}
    </div>
  )
}
