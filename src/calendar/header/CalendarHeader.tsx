import type { ReactNode } from 'react'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { CalendarCheck, ChevronLeft, ChevronRight, Plus } from '@/ui/icons/icons.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { PageTitle } from '@/ui/page/PageHeader.tsx'
import styles from './CalendarHeader.module.css'
import { calendarViews, type CalendarView } from '../calendarView.ts'
import { LayersMenu } from './LayersMenu.tsx'

const viewOptions = calendarViews.map(({ id, label, key }) => ({
  value: id,
  label,
  title: `${label} (${key.toUpperCase()})`,
}))

export function CalendarHeader({
  title,
  view,
  quickAdd,
  onToday,
  onStep,
  onViewChange,
  onPlanWeek,
  onNew,
}: {
  readonly title: string
  readonly view: CalendarView
  readonly quickAdd: ReactNode
  readonly onToday: () => void
  readonly onStep: (steps: number) => void
  readonly onViewChange: (view: CalendarView) => void
  readonly onPlanWeek: () => void
  readonly onNew: () => void
}) {
  return (
    <header className={`row ${styles.header}`}>
      <PageTitle>{title}</PageTitle>
      <div className={`row ${styles.tools}`}>
        <Button title="Today (T)" onClick={onToday}>
          Today
        </Button>
        <span className={styles.steps}>
          <IconButton
            size="sm"
            label="Previous"
            title="Previous (←)"
            tooltip={false}
            icon={ChevronLeft}
            onClick={() => onStep(-1)}
          />
          <IconButton
            size="sm"
            label="Next"
            title="Next (→)"
            tooltip={false}
            icon={ChevronRight}
            onClick={() => onStep(1)}
          />
        </span>
        <Segmented label="View" value={view} options={viewOptions} onChange={onViewChange} />
        <LayersMenu labelClass={styles.label} />
        <Button variant="quiet" icon={CalendarCheck} title="Plan week" onClick={onPlanWeek}>
          <span className={styles.label}>Plan week</span>
        </Button>
        <Button variant="primary" icon={Plus} onClick={onNew}>
          New
        </Button>
      </div>
      <div className={`row ${styles.line}`}>{quickAdd}</div>
    </header>
  )
}
