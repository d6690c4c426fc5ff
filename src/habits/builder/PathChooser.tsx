import { Card } from '@/ui/controls/Card.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { takeFocus } from '@/ui/dialogs/focusable.ts'
import { BookOpen, RefreshCw, Sparkles } from '@/ui/icons/icons.tsx'
import { HabitGlyph } from '../HabitGlyph.tsx'
import { habitLibrary, type LibraryHabit } from '../library/habitLibrary.ts'
import { SproutIcon } from '../SproutIcon.tsx'
import styles from './HabitBuilder.module.css'
import type { HabitPath } from './habitDraft.ts'

export const PathChooser = ({
  onPath,
  onLibrary,
  onOpenIntro,
}: {
  readonly onPath: (path: HabitPath) => void
  readonly onLibrary: (row: LibraryHabit) => void
  readonly onOpenIntro?: (() => void) | undefined
}) => (
  <div className={styles.chooser}>
    <p className={styles.lead}>What would you like to do?</p>
    <div className={styles.paths}>
      <button type="button" data-hue="teal" ref={takeFocus} onClick={() => onPath('good')}>
        <SproutIcon size={24} progress={0.5} />
        <strong>Build a good habit</strong>
        <span>Start tiny, tie it to something you already do.</span>
      </button>
      <button type="button" data-hue="violet" onClick={() => onPath('bad')}>
        <RefreshCw size={24} />
        <strong>Break a bad habit</strong>
        <span>Swap it for a better one. We only track the good one.</span>
      </button>
      <button type="button" disabled>
        <Sparkles size={24} />
        <strong>
          Build with AI <Pill>Soon</Pill>
        </strong>
        <span>Talk it through and get a plan.</span>
      </button>
    </div>
    <div className={styles.libraryHead}>
      <h4>Or start from a proven habit</h4>
      {onOpenIntro && (
        <Button size="sm" variant="quiet" icon={BookOpen} onClick={onOpenIntro}>
          How habits work
        </Button>
      )}
    </div>
    <Card as="div" tone="sunken" padding="none" className={styles.library}>
      {habitLibrary.map((row) => (
        <button key={row.title} type="button" data-hue={row.color} onClick={() => onLibrary(row)}>
          <HabitGlyph emoji={row.emoji} size={20} />
          <span className="hint">
            <strong className="name">{row.title}</strong>
            <span>{row.tiny}</span>
          </span>
        </button>
      ))}
    </Card>
  </div>
)
