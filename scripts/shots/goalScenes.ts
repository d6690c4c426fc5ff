/*
 * Pictures the list of goals, the wizard for a new one and the page of a single goal. `scene` and
 * `goal` supply the defaults for the list and for a single goal's page, and what a scene passes
 * replaces them. The wizard's sequences are built on each other, so every scene walks there from a
 * freshly loaded page and depends on no scene before it for its place in the wizard.
 */
import { click, clickFirst, clickText, inOrder, type, type Scene, type Step } from './scene.ts'

const timeline = clickText('Timeline', 'main')
const tab = (name: string) => clickText(name, 'main [role=tab]')
/**
 * `as const` keeps this a pair instead of an array of any length.
 */
const smallWindow = [1000, 700] as const

/** The tab and the view are remembered, which the next scene must not see. */
const fresh = { goals_tab: 'active', goals_view: 'cards' }

const wizard = click('New goal')
const named = inOrder(wizard, type('Launch my portfolio site'))
/**
 * The selector keeps the click inside the open dialog, whatever else on the page says Next.
 */
const secondStep = inOrder(named, clickText('Next', '[aria-modal]'))
/**
 * Goes on from the second step, so Next has been clicked twice by the time the milestones are
 * typed.
 */
const thirdStep: Step = inOrder(secondStep, clickText('Next', '[aria-modal]'), async (page) => {
  // The keys go to whatever has the focus, so the milestone field must have it here and keep it
  // after each Enter.
  for (const title of ['Choose the twelve best projects', 'Write the texts', 'Show it to three friends']) {
    await page.keyboard.type(title)
    await page.keyboard.press('Enter')
  }
})

/**
 * `rest` replaces whole values: a scene with storage of its own would have to spread `fresh` into
 * it.
 */
const scene = (name: string, rest: Partial<Scene> = {}): Scene => ({
  name: `goals-${name}`,
  data: 'week',
  route: 'goals',
  storage: fresh,
  ...rest,
})

/**
 * Adds no prefix to the name, unlike `scene`. A scene about another goal passes its route.
 */
const goal = (name: string, rest: Partial<Scene> = {}): Scene => ({
  name,
  data: 'week',
  route: 'goals/goal-run',
  ...rest,
})

/**
 * Scrolls the main element, not the window. The browser stops at the end, so 9999 only has to be
 * more than the page can scroll.
 */
const scrollDown: Step = (page) => page.evaluate(() => document.querySelector('main')!.scrollTo(0, 9999))

/**
 * The id in a route must exist in the scene's data, so 'goal-heavy' opens goal-0 where the week's
 * scenes open goal-run.
 */
export const goalScenes: readonly Scene[] = [
  scene('cards'),
  scene('cards-small', { size: smallWindow }),
  scene('cards-heavy', { data: 'heavy' }),
  scene('timeline', { steps: timeline }),
  scene('timeline-small', { size: smallWindow, steps: timeline }),
  scene('timeline-heavy', { data: 'heavy', steps: timeline }),
  scene('someday', { steps: tab('Someday') }),
  scene('achieved', { steps: tab('Achieved') }),
  scene('empty', { data: 'empty' }),
  scene('empty-someday', { data: 'empty', steps: tab('Someday') }),
  scene('empty-achieved', { data: 'empty', steps: tab('Achieved') }),
  scene('menu', { steps: clickFirst('[aria-label^="Actions for"]') }),
  scene('delete', { steps: inOrder(clickFirst('[aria-label^="Actions for Run"]'), clickText('Delete')) }),
  scene('wizard-what', { steps: named }),
  scene('wizard-what-small', { size: smallWindow, steps: wizard }),
  scene('wizard-why', { steps: inOrder(secondStep, clickText('3 months', '[aria-modal]')) }),
  scene('wizard-milestones', { steps: thirdStep }),
  goal('goal'),
  goal('goal-small', { size: smallWindow }),
  goal('goal-end', { steps: scrollDown }),
  goal('goal-small-end', { size: smallWindow, steps: scrollDown }),
  goal('goal-reached', { steps: clickFirst('[aria-label="Milestones"] [data-done] button') }),
  goal('goal-new', { route: 'goals/goal-italian' }),
  goal('goal-heavy', { data: 'heavy', route: 'goals/goal-0' }),
  goal('goal-achieved', { route: 'goals/goal-kitchen' }),
  goal('goal-menu', { steps: click('Goal actions') }),
  goal('goal-why', { steps: clickFirst('[title="Click to edit"]') }),
  goal('goal-edit', { steps: click('Edit') }),
  goal('goal-cover', { steps: click('Change cover') }),
  goal('goal-milestone-new', { steps: click('Add milestone') }),
  goal('goal-milestone-finish', { steps: click('Finish milestone') }),
  goal('goal-estimate', { steps: clickFirst('main li [aria-haspopup="menu"]') }),
]
