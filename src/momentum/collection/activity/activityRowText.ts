import { countLabel } from '@/dates/dates.ts'
import { isRecord } from '@/platform/pageStorage.ts'
import type { IconComponent } from '@/ui/icons/createIcon.tsx'
import {
  Check,
  CheckCircle,
  Gift,
  Repeat,
  RotateCcw,
  Sparkles,
  Star,
  Timer,
  Trophy,
  Undo2,
} from '@/ui/icons/icons.tsx'
import type { LedgerSource, RewardLedgerEntry } from '@/rewards/ledger/ledgerEntry.ts'

export type ActivityRowText = {
  readonly icon: IconComponent
  readonly text: string
  /** Why the reward is what it is. */
  readonly note?: string
}

type Row = Pick<RewardLedgerEntry, 'source' | 'note' | 'meta'>
type Meta = Readonly<Record<string, unknown>>

function readMeta(text: string | null): Meta {
  try {
    const meta: unknown = JSON.parse(text ?? '')
    return isRecord(meta) ? meta : {}
  } catch {
    return {}
  }
}

const quoted = (meta: Meta, otherwise: string): string =>
  typeof meta.title === 'string' && meta.title ? `"${meta.title}"` : otherwise

const notedSources: ReadonlySet<LedgerSource> = new Set([
  'task',
  'lucky',
  'focus',
  'habit',
  'reverse',
  'restore',
])

function describe(source: LedgerSource, note: string, meta: Meta): readonly [IconComponent, string] {
  switch (source) {
    case 'task':
      return [CheckCircle, `Finished ${quoted(meta, 'a task')}`]
    case 'lucky':
      return [Sparkles, `Lucky find on ${quoted(meta, 'a task')}`]
    case 'focus':
      return [
        Timer,
        typeof meta.minutes === 'number'
          ? `Focused for ${countLabel(meta.minutes, 'minute')}`
          : 'Focused for a while',
      ]
    case 'habit':
      return [Repeat, meta.kind === 'more' ? 'Did more on a habit' : 'Checked in a habit']
    case 'quest':
      return [Star, `Quest: ${note.split('. ')[0]}`]
    case 'badge':
      return [Trophy, note]
    case 'restart':
      return [RotateCcw, note]
    case 'reverse':
      return [Undo2, `Undone: ${quoted(meta, 'a check-in')}`]
    case 'restore':
      return [Check, `Done again: ${quoted(meta, 'a check-in')}`]
    case 'spend':
      return [Gift, note]
    default:
      return [Check, note]
  }
}

export function activityRowText({ source, note, meta }: Row): ActivityRowText {
  const [icon, text] = describe(source, note ?? '', readMeta(meta))
  return note && notedSources.has(source) ? { icon, text, note } : { icon, text }
}
