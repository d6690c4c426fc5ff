/*
 * Lists the app's sections as buttons, each with a line on what it is good for, and adds a button
 * that replays the habit intro. It holds no state and knows no router: a click hands the section's
 * route to `navigate`, and the caller decides what happens.
 */
import { Button } from '@/ui/controls/Button.tsx'
import { ChevronRight, Play } from '@/ui/icons/icons.tsx'
import styles from './HelpList.module.css'

/**
 * `as const` keeps each entry a fixed triple of route, title and line, in the order the list below
 * takes them apart. The route is also the React key, so it may appear only once.
 */
const helpSections = [
  ['/', 'Dashboard', 'Your day at a glance: focus, habits, tasks and a daily read.'],
  ['/tasks', 'Tasks', 'Choose what you will do today, then do it. Categories are yours.'],
  ['/focus', 'Focus Time', 'An hourglass timer tied to one task, with a mini timer that floats on top.'],
  ['/goals', 'Goals & Projects', 'Break big goals into milestones and small steps. Send steps to Tasks.'],
  ['/habits', 'Habits', 'Start tiny, tie it to a routine, and never miss twice.'],
  ['/calendar', 'Calendar', 'See all your time in one place and plan when you will do things.'],
  ['/notes', 'Notes', 'Capture fast into the Inbox, write like in Docs, sketch, link ideas.'],
  ['/diary', 'Diary', 'A private place to name how you feel, with an optional PIN lock.'],
  ['/wellness', 'Wellness', 'Breathing, eye rest, break reminders, wind-down and short reads.'],
] as const

type HelpListProps = {
  /**
   * The result is ignored; `unknown` lets functions that return a promise fit as well.
   */
  readonly navigate: (route: string) => unknown
  readonly onReplayHabits: () => void
}

export function HelpList({ navigate, onReplayHabits }: HelpListProps) {
  return (
    <div className={styles.list}>
      {helpSections.map(([route, title, line]) => (
        <button
          key={route}
          type="button"
          className={`row pressable ${styles.section}`}
          onClick={() => navigate(route)}
        >
          <span className={styles.words}>
            <b className="name">{title}</b> <span>{line}</span>
          </span>
          <ChevronRight size={16} />
        </button>
      ))}
      <Button size="sm" icon={Play} className={styles.replay} onClick={onReplayHabits}>
        Show the habit intro again
      </Button>
    </div>
  )
}
