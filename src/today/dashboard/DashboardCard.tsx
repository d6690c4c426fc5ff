import type { ReactNode } from 'react'
import { Card } from '@/ui/controls/Card.tsx'
import { IconButton } from '@/ui/controls/Button.tsx'
import {
  CheckCircle2,
  ChevronDown,
  ChevronUp,
  Eye,
  EyeOff,
  Leaf,
  Repeat,
  StickyNote,
  Target,
  Timer,
} from '@/ui/icons/icons.tsx'
import type { DashboardSection, SectionId } from '../dayCycle.ts'
import { LinkAway } from '../LinkAway.tsx'
import styles from './DashboardCard.module.css'

const icons = {
  tasks: CheckCircle2,
  habits: Repeat,
  dailyProgress: Timer,
  goals: Target,
  dailyArticle: Leaf,
  notes: StickyNote,
} as const satisfies Record<SectionId, unknown>

const links: Partial<Record<SectionId, readonly [label: string, address: string]>> = {
  tasks: ['Tasks', '/tasks?focus=true'],
  habits: ['Habits', '/habits'],
  goals: ['Goals', '/goals'],
  dailyArticle: ['Wellness', '/wellness'],
}

export type CardTools = {
  readonly onMove: (id: SectionId, step: -1 | 1) => void
  readonly onToggle: (id: SectionId) => void
}

type DashboardCardProps = {
  readonly section: DashboardSection
  readonly position: number
  readonly hidden: boolean
  readonly last: boolean
  /** While the page is being arranged. */
  readonly tools: CardTools | null
  readonly children: ReactNode
}

/** The frame of every card below the hero. */
export function DashboardCard({ section, position, hidden, last, tools, children }: DashboardCardProps) {
  const { id, label } = section
  const Icon = icons[id]
  const link = links[id]
  return (
    <Card
      as="section"
      padding="none"
      aria-label={label}
      data-card={id}
      // In one column the cards of both stand in their order.
      style={{ order: position }}
      data-hidden={hidden || undefined}
      className={`column ${styles.card}`}
    >
      <header className={`row ${styles.header}`}>
        <Icon size={16} />
        <h2>{label}</h2>
        {tools ? (
          <div className={styles.tools}>
            <IconButton
              size="sm"
              icon={ChevronUp}
              label={`Move ${label} up`}
              data-tool="-1"
              disabled={position === 0}
              onClick={() => tools.onMove(id, -1)}
            />
            <IconButton
              size="sm"
              icon={ChevronDown}
              label={`Move ${label} down`}
              data-tool="1"
              disabled={last}
              onClick={() => tools.onMove(id, 1)}
            />
            <IconButton
              size="sm"
              icon={hidden ? EyeOff : Eye}
              label={`${hidden ? 'Show' : 'Hide'} ${label}`}
              onClick={() => tools.onToggle(id)}
            />
          </div>
        ) : (
          link && <LinkAway to={link[1]}>{link[0]}</LinkAway>
        )}
      </header>
      {hidden ? <p className="hint">Hidden from your dashboard.</p> : children}
    </Card>
  )
}
