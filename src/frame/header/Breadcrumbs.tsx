import { Link, useLocation } from 'react-router-dom'
import { useStore } from 'zustand'
import { useGoals } from '@/goals/goalsStore.tsx'
import { useHabits } from '@/habits/habitsStore.tsx'
import { topBar } from '@/ui/page/topBar.tsx'
import styles from './Breadcrumbs.module.css'
import { breadcrumbTrail } from './breadcrumbTrail.ts'

export function Breadcrumbs() {
  const { pathname } = useLocation()
  const goals = useGoals((value) => value.goals)
  const habits = useHabits((value) => value.allHabits)
  const isTitleInSight = useStore(topBar, (bar) => bar.isTitleInSight)
  return (
    <nav aria-label="You are here" className={styles.trail} data-hidden={isTitleInSight || undefined}>
      <ol>
        {breadcrumbTrail(pathname, { goals, habits }).map(({ label, to }) => (
          <li key={to ?? 'page'}>
            {to ? (
              <>
                <Link to={to}>{label}</Link>
                <span aria-hidden className={styles.slash}>
                  /
                </span>
              </>
            ) : (
              <span aria-current="page" className="truncate" title={label}>
                {label}
              </span>
            )}
          </li>
        ))}
      </ol>
    </nav>
  )
}
