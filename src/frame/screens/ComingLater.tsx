/*
 * Draws a placeholder page from the navigation's own label and icon plus a one-line promise, with
 * a button that leads to the tasks.
 */
import { useNavigate } from 'react-router-dom'
import { Button } from '@/ui/controls/Button.tsx'
import styles from './ComingLater.module.css'
import { navItem } from '../navigation.ts'

type ScreenId = 'goals' | 'habits' | 'momentum' | 'profile' | 'grove'

/**
 * A new ScreenId does not compile until it has a sentence here.
 */
const promises: Readonly<Record<ScreenId, string>> = {
  goals: 'Big plans, broken into steps that you can finish.',
  habits: 'Small routines that grow day by day.',
  momentum: 'Your progress, with a cozy room and a garden that grow along.',
  profile: 'Your picture, a line about you and what you have done.',
  grove: 'Friends who grow along with you.',
}

/** Stands in for a screen that this version does not have yet. */
export function ComingLater({ id }: { readonly id: ScreenId }) {
  const navigate = useNavigate()
  // The `!` relies on the navigation having an entry for each ScreenId; if one were taken out
  // there, this destructuring would throw.
  const { label, icon: Icon } = navItem(id)!
  return (
    <section className={styles.page}>
      <span className={styles.icon}>
        <Icon size={24} />
      </span>
      <h1>{label}</h1>
      <p>{promises[id]}</p>
      <p className={styles.later}>This page comes in a later version.</p>
      <Button onClick={() => void navigate('/tasks')}>Open your tasks</Button>
    </section>
  )
}
