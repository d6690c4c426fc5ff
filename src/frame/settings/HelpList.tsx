import { Button } from '@/ui/controls/Button.tsx'
import { ChevronRight, Play } from '@/ui/icons/icons.tsx'
import styles from './HelpList.module.css'

const helpSections = [
  {
    route: '/',
    title: 'Dashboard',
    line: 'Your day at a glance: focus, habits, tasks and a daily read.',
  },
  {
    route: '/tasks',
    title: 'Tasks',
    line: 'Choose what you will do today, then do it. Categories are yours.',
  },
  {
    route: '/focus',
    title: 'Focus Time',
    line: 'An hourglass timer tied to one task, with a mini timer that floats on top.',
  },
  {
    route: '/goals',
    title: 'Goals & Projects',
    line: 'Break big goals into milestones and small steps. Send steps to Tasks.',
  },
  {
    route: '/habits',
    title: 'Habits',
    line: 'Start tiny, tie it to a routine, and never miss twice.',
  },
  {
    route: '/calendar',
    title: 'Calendar',
    line: 'See all your time in one place and plan when you will do things.',
  },
  {
    route: '/notes',
    title: 'Notes',
    line: 'Capture fast into the Inbox, write like in Docs, sketch, link ideas.',
  },
  {
    route: '/diary',
    title: 'Diary',
    line: 'A private place to name how you feel, with an optional PIN lock.',
  },
  {
    route: '/wellness',
    title: 'Wellness',
    line: 'Breathing, eye rest, break reminders, wind-down and short reads.',
  },
] as const

type HelpListProps = {
  readonly navigate: (route: string) => unknown
  readonly onReplayHabits: () => void
}

export function HelpList({ navigate, onReplayHabits }: HelpListProps) {
  return (
    <div className={styles.list}>
      {helpSections.map(({ route, title, line }) => (
        <button key={route} type="button" className={`row ${styles.section}`} onClick={() => navigate(route)}>
          <span className={styles.words}>
            <b>{title}</b> <span>{line}</span>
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
