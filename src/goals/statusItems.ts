import { Moon, Sun, Trophy, Undo2 } from '@/ui/icons/icons.tsx'
import type { GoalStatus } from './goal.ts'

/** What a goal's menu offers to make of it. */
export const statusItems = (now: GoalStatus, onSet: (status: GoalStatus) => void) => [
  { label: 'Move to someday', icon: Moon, hidden: now !== 'active', onClick: () => onSet('someday') },
  { label: 'Make active', icon: Sun, hidden: now !== 'someday', onClick: () => onSet('active') },
  { label: 'Mark achieved', icon: Trophy, hidden: now === 'achieved', onClick: () => onSet('achieved') },
  { label: 'Reopen', icon: Undo2, hidden: now !== 'achieved', onClick: () => onSet('active') },
]
