/*
 * Pictures what surrounds the pages: the welcome, the tour, the palette, menus, the sidebar, the
 * settings and the small windows. Most scenes open the tasks page and reach their state through
 * storage, a shortcut or the pointer. For a scene with `window`, main.ts opens that window first
 * and runs the steps in it, then takes one picture instead of one for each theme.
 */
import { chord, click, clickFirst, inOrder, press, seen, send, type, type Scene, type Step } from './scene.ts'
import { finishedSession, runningSession } from './focusScenes.ts'

/**
 * This is the whole stored value of the settings, with nothing but the sidebar's mode in it.
 */
const sidebar = (mode: 'rail' | 'expanded' | 'auto') => ({ 'app-settings': { sidebar: { mode } } })

/**
 * The number counts the moves from the first stop: 0 stays there, 2 shows the third stop and 6 the
 * seventh.
 */
const tourStop = (steps: number): Step => {
  const ready = seen('[aria-label="Quick tour"][data-ready]')
  const next = inOrder(press('ArrowRight'), ready)
  // With 0 the array is empty, and only the start and the wait for it remain.
  return inOrder(send('pellmora:tour-start'), ready, ...Array.from({ length: steps }, () => next))
}

/** The word of thanks stays: it would be gone before the picture is taken. Other timers go on. */
const saveThought: Step = async (page) => {
  await page.waitForSelector('textarea')
  await page.type('textarea', 'Ask Ines about the paper for the covers')
  // Must be in place before Enter, since the timer to hold back starts only after the thought is
  // sent. The match is on exactly 450 ms: such a call gets 0 back and its function never runs. The
  // braces keep `start` from becoming a global name in the page.
  await page.evaluate(`{
    const start = window.setTimeout
    window.setTimeout = (run, ms, ...rest) => (ms === 450 ? 0 : start(run, ms, ...rest))
  }`)
  await page.keyboard.press('Enter')
  await page.waitForSelector('[role=status]')
}

/**
 * Matches any label that contains the word, so the number of coins doesn't matter.
 */
const coinsInHeader = seen('header [aria-label*=" coins"]')

/**
 * Each name is used twice below, in the scene's name and in the route's query: 'sound' gives
 * settings-sound at settings?group=sound.
 */
const settingsGroups = [
  'general',
  'sound',
  'account',
  'focus',
  'notifications',
  'sections',
  'keyboard',
  'ai',
  'data',
  'help',
]

/**
 * Pointer positions are pixels in the default window of 1280 by 800, so (700, 790) in
 * 'session-chip' lies 10 pixels above the lower edge. A scene that moves the pointer needs that
 * size or positions of its own.
 */
export const frameScenes: readonly Scene[] = [
  {
    name: 'welcome',
    data: 'newcomer',
    route: '',
    // The name has the focus once the logo has drawn itself.
    steps: seen('[role=dialog] input:focus'),
  },
  { name: 'tour-first', data: 'week', route: 'tasks', steps: tourStop(0) },
  { name: 'tour-middle', data: 'week', route: 'tasks', steps: tourStop(2) },
  { name: 'tour-last', data: 'week', route: 'tasks', steps: tourStop(6) },
  { name: 'extensions', data: 'week', route: 'extensions' },
  { name: 'palette', data: 'week', route: 'tasks', steps: chord('KeyK') },
  { name: 'palette-search', data: 'week', route: 'tasks', steps: inOrder(chord('KeyK'), type('sound')) },
  { name: 'bell', data: 'week', route: 'tasks', steps: clickFirst('button[aria-label^="Notifications"]') },
  {
    name: 'bell-empty',
    data: 'empty',
    route: 'tasks',
    steps: clickFirst('button[aria-label^="Notifications"]'),
  },
  {
    name: 'profile-menu',
    data: 'week',
    route: 'tasks',
    steps: clickFirst('button[aria-label^="Profile menu"]'),
  },
  { name: 'session-running', data: 'week', route: 'tasks', storage: runningSession },
  {
    name: 'session-end',
    data: 'week',
    route: 'tasks',
    storage: finishedSession,
    steps: seen('::-p-text(XP)'),
  },
  {
    name: 'session-chip',
    data: 'week',
    route: 'tasks',
    storage: finishedSession,
    steps: inOrder(seen('[role=dialog]'), (page) => page.mouse.click(700, 790)),
  },
  { name: 'sidebar-pinned', data: 'week', route: 'tasks', steps: chord('KeyB') },
  { name: 'sidebar-hover', data: 'week', route: 'tasks', steps: (page) => page.mouse.move(20, 300) },
  {
    name: 'sidebar-expanded',
    data: 'week',
    route: 'tasks',
    storage: sidebar('expanded'),
    steps: seen('nav ::-p-text(Level)'),
  },
  {
    name: 'sidebar-hidden',
    data: 'week',
    route: 'tasks',
    storage: sidebar('auto'),
    steps: coinsInHeader,
  },
  {
    name: 'sidebar-revealed',
    data: 'week',
    route: 'tasks',
    storage: sidebar('auto'),
    // main.ts parks the pointer in the lower right corner before each scene, so this move brings
    // it all the way to the left edge.
    steps: (page) => page.mouse.move(1, 300),
  },
  { name: 'narrow', data: 'week', route: 'tasks', size: [640, 800], steps: coinsInHeader },
  { name: 'drawer', data: 'week', route: 'tasks', size: [640, 800], steps: click('Open menu') },
  ...settingsGroups.map((group): Scene => ({
    name: `settings-${group}`,
    data: 'week',
    route: `settings?group=${group}`,
  })),
  { name: 'mini', data: 'week', route: 'tasks', window: 'mini' },
  { name: 'mini-running', data: 'week', route: 'tasks', window: 'mini', storage: runningSession },
  { name: 'mini-completed', data: 'week', route: 'tasks', window: 'mini', storage: finishedSession },
  { name: 'capture', data: 'week', route: 'tasks', window: 'capture' },
  { name: 'capture-saved', data: 'week', route: 'tasks', window: 'capture', steps: saveThought },
]
