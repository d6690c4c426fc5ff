/*
 * Shows the XP gained and moves the level ring from the old progress to the new. Without a
 * level-up one moment fills the ring; with one, it fills up on the old level, starts empty on the
 * new one and then rises to the progress reached there.
 */
import { useState } from 'react'
import { playCue } from '@/sound/cues.ts'
import { LevelEmblem } from '@/rewards/emblems/LevelEmblem.tsx'
import type { XpBeat } from '../planReveal.ts'
import { useMoments, type Moment } from '../useMoments.ts'
import styles from './RevealSteps.module.css'

/**
 * `instant` is set for the starting position and the change of level, and unset for the two
 * fillings.
 */
type Ring = { readonly level: number; readonly progress: number; readonly instant: boolean }

export function RevealXpStep({ beat }: { readonly beat: XpBeat }) {
  const { before, after, levelUp, gain } = beat
  const [ring, setRing] = useState<Ring>({ level: before.level, progress: before.progress, instant: true })
  const [isGained, setIsGained] = useState(false)
  const [isReached, setIsReached] = useState(false)

  const fill: Moment = [
    350,
    () => {
      setIsGained(true)
      playCue('xpFill')
      // From 300 to 450 XP the ring goes from 0.6 to 1 on level 2; within a level it stops at the
      // new progress.
      setRing({ level: before.level, progress: levelUp ? 1 : after.progress, instant: false })
    },
  ]
  // A gain over several levels goes straight to the last of them.
  const rise: readonly Moment[] = [
    [1650, () => setRing({ level: after.level, progress: 0, instant: true })],
    [
      1750,
      () => {
        setIsReached(true)
        playCue('levelUp')
        setRing({ level: after.level, progress: after.progress, instant: false })
      },
    ],
  ]
  // The list is built anew on each drawing, yet the timers do not restart, since `useMoments`
  // depends only on the times.
  useMoments(levelUp ? [fill, ...rise] : [fill])

  return (
    <div className={styles.xp}>
      <span className={styles.emblem} data-reached={isReached || undefined}>
        <LevelEmblem {...ring} />
      </span>
      <span className={styles.gain} data-lit={isGained || undefined}>
        +{gain} XP
      </span>
      <p className={styles.line}>
        {isReached ? 'You reached' : 'You are a'}{' '}
        <b>{ring.level === after.level ? after.title : before.title}</b>.
      </p>
    </div>
  )
}
