/*
 * Turns key combinations into caps for the screen and into the desktop's accelerator text, and
 * reads that text back. Both directions of the accelerator share keyNames, so a name added there
 * works for writing and reading alike.
 */
import { keyNames, type LooseCombo } from './keyCombo.ts'
import type { KeyCombo, ShortcutName } from '../settings.ts'

const keyCapNames: Readonly<Record<string, string>> = {
  ' ': 'Space',
  Escape: 'Esc',
  ArrowUp: '↑',
  ArrowDown: '↓',
  ArrowLeft: '←',
  ArrowRight: '→',
}

/** What stands on the key caps of a combination: ["Ctrl", "Shift", "Space"]. */
export function comboParts({ key, ctrl, alt, shift, meta }: LooseCombo): string[] {
  // The modifier order is fixed, so the same combination reads the same however it was pressed.
  return [
    ...(ctrl ? ['Ctrl'] : []),
    ...(alt ? ['Alt'] : []),
    ...(shift ? ['Shift'] : []),
    ...(meta ? ['Meta'] : []),
    keyCapNames[key] ?? (key.length === 1 ? key.toUpperCase() : key),
  ]
}

export const shortcutLabels: Readonly<Record<ShortcutName, string>> = {
  toggleSidebar: 'Show or hide the sidebar',
  toggleMusic: 'Play or pause focus music',
  startTimer: 'Start the focus timer',
  pauseTimer: 'Pause the timer',
  stopTimer: 'Stop the timer',
  goToDashboard: 'Go to Dashboard',
  goToTasks: 'Go to Tasks',
  goToGoals: 'Go to Goals & Projects',
  goToHabits: 'Go to Habits',
  goToNotes: 'Go to Notes',
  goToCalendar: 'Go to Calendar',
  goToDiary: 'Go to Diary',
  goToWellness: 'Go to Wellness',
  goToProfile: 'Go to Profile',
  goToSettings: 'Go to Settings',
}

/** The desktop's text form of a combination: "CommandOrControl+Shift+Space". It has no Meta key. */
export function acceleratorOf({ key, ctrl, alt, shift }: LooseCombo): string {
  return [
    ...(ctrl ? ['CommandOrControl'] : []),
    ...(alt ? ['Alt'] : []),
    ...(shift ? ['Shift'] : []),
    keyNames[key] ?? (key.length === 1 ? key.toUpperCase() : key),
  ].join('+')
}

export function comboOfAccelerator(text: string): KeyCombo {
  // Splitting on '+' works because acceleratorOf writes the plus key as 'Plus'.
  // "CommandOrControl+Plus" gives the name 'Plus', which the reverse lookup turns into '+'.
  const pieces = text.split('+')
  const name = pieces.pop() ?? ''
  const known = Object.entries(keyNames).find(([, desktopName]) => desktopName === name)
  // A name without an entry is kept as it stands, so 'N' stays 'N'. Empty text gives an empty key
  // with no modifiers.
  return {
    key: known?.[0] ?? name,
    ctrl: pieces.includes('CommandOrControl') || pieces.includes('Ctrl'),
    alt: pieces.includes('Alt'),
    shift: pieces.includes('Shift'),
    meta: false,
  }
}
