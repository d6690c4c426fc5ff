/*
 * Pictures the grove and the shared habits and goals, with friends who are played by commands to a
 * fake social service. Calls through `invoke` act as the user, while `friend` acts as somebody
 * else, and `refresh` follows so that the app learns of it. The sequences build on each other,
 * from signing in over three friends to requests, buddies and a shared goal. Scenes share one
 * application, so those that touch the service end with `backToNobody`.
 */
import { dayKey } from '../../src/dates/dates.ts'
import {
  chord,
  click,
  clickText,
  inOrder,
  invoke,
  moment,
  press,
  seen,
  type,
  type Scene,
  type Step,
} from './scene.ts'

/**
 * Carries two kinds of command: an action done as one of the friends, or a change to the service
 * itself, such as a card, a snapshot, being offline or a reset.
 */
const world = (command: object): Step => invoke('test-fake-social', command)
const friend = (who: string, action: string, args: object = {}): Step =>
  world({ actAs: who, do: action, args })
/**
 * The fake service's commands take the short name, the app's own calls the full id: 'aiko' becomes
 * 'fake-aiko'.
 */
const idOf = (who: string): string => `fake-${who}`
const refresh = invoke('social:refresh', {})

const signIn = invoke('auth:signIn', { email: 'robin@example.com', password: 'marigold482' })
/**
 * Waits for the grove code, so that what follows finds a grove that has been started.
 */
const start = inOrder(
  signIn,
  invoke('social:startGrove', { displayName: 'Robin', avatar: 'mascot:cat' }),
  seen('[aria-label^="Your grove code"]'),
)

/**
 * Becomes chen's display name in `friends`, so from then on the page offers chen under this name
 * and `open(longName)` finds the button.
 */
const longName = 'Wilhelmina Featherstonehaugh-Cholmondely'
const longAbout =
  'Learning the cello, the names of all the trees in our street, and how to go to bed before midnight. Slowly, slowly, and with cake on Sundays.'

/**
 * Shared by two snapshots. `toReversed` makes a copy, so aiko's week keeps its order.
 */
const week = [true, true, false, true, false, false, false]
/**
 * For each of the three, the user asks, the friend follows and the user accepts, which makes nine
 * steps in a fixed order. Only aiko and chen then accept the user's own request. Ben's stays open,
 * and 'person-pending' relies on that.
 */
const friends = inOrder(
  world({ setCard: { who: 'chen', card: { display_name: longName, about: longAbout } } }),
  ...['aiko', 'ben', 'chen'].flatMap((who) => [
    invoke('social:growWith', { userId: idOf(who) }),
    friend(who, 'follow'),
    invoke('social:respond', { userId: idOf(who), accept: true }),
  ]),
  friend('aiko', 'accept'),
  friend('chen', 'accept'),
  world({
    setSnapshot: {
      who: 'aiko',
      data: {
        showUpWeek: week,
        shelf: ['first-focus', 'focus-sessions-10'],
        since: '2025-11',
        focusWeekMinutes: 345,
        level: 14,
        identity: ['reads every day', 'keeps promises to herself'],
        habitsWeek: 12,
      },
    },
  }),
  world({ setSnapshot: { who: 'chen', data: { showUpWeek: week.toReversed() } } }),
  refresh,
)
const grove = inOrder(start, friends)
/**
 * Dee's is the only request left unanswered, hence the 1 in the label that the 'requests' scene
 * clicks.
 */
const requests = inOrder(grove, friend('dee', 'follow'), refresh)
const open = (name: string) => inOrder(grove, click(`Open ${name}`), seen('h1'))

/**
 * Taken from `moment`, so that a check-in for today falls on the day that the page's clock shows.
 */
const today = dayKey(moment)
const habitId = 'habit-read'
/**
 * Has to run after `grove`, since it invites friends who must be there already.
 */
const buddies: Step = async (page) => {
  // The item's id is known only once the habit is shared. The friends' steps need it, so they are
  // put together inside this function instead of beside the other sequences.
  const itemId = await page.evaluate(async (id) => {
    const shared = (await window.AppBridge!.invoke('social:shareHabit', { habitId: id })) as {
      itemId: string
    }
    // The invitation names the shared item, so sharing has to come first. The ids are written out
    // because `idOf` doesn't exist in the page.
    await window.AppBridge!.invoke('social:invite', {
      itemId: shared.itemId,
      userIds: ['fake-aiko', 'fake-chen'],
    })
    return shared.itemId
  }, habitId)
  // `inOrder` only builds a step, and the call with `page` at the end runs it. Aiko accepts before
  // checking in, with a different kind on each of three days.
  await inOrder(
    friend('aiko', 'acceptInvite', { itemId }),
    friend('aiko', 'checkin', { itemId, day: today, kind: 'done' }),
    friend('aiko', 'checkin', { itemId, day: '2026-03-09', kind: 'more' }),
    friend('aiko', 'checkin', { itemId, day: '2026-03-08', kind: 'rest' }),
    refresh,
  )(page)
}
/**
 * Changes only the hash, so the app moves to the route without a reload. `shown` is both the sign
 * that the screen has arrived and the element to bring into view.
 */
const goTo =
  (route: string, shown: string): Step =>
  async (page) => {
    await page.evaluate((hash) => void (location.hash = hash), `#/${route}`)
    await page.waitForSelector(shown)
    // Fails at once when nothing matches, so it needs the wait before it.
    await page.$eval(shown, (element) => element.scrollIntoView())
  }
const toHabit = goTo(`habits/${habitId}`, '::-p-text(Invite a friend)')

/** A goal of Aiko's that I have joined, with a step that she has done. */
const sharedGoal = inOrder(
  friend('aiko', 'goalInvite', {
    itemId: 'shared-goal-1',
    title: 'Walk the coast path together',
    phases: [{ id: 'bay', title: 'The first bay' }],
    steps: [
      { id: 'boots', phaseId: 'bay', title: 'Buy boots' },
      { id: 'map', phaseId: 'bay', title: 'Find a map' },
    ],
  }),
  invoke('social:respondInvite', { itemId: 'shared-goal-1', accept: true }),
  friend('aiko', 'tickStep', { itemId: 'shared-goal-1', stepId: 'boots' }),
  refresh,
  // A page opened before its goal has arrived leads back to the list.
  goTo('goals', '::-p-text(Walk the coast path together)'),
  goTo('goals/shared-goal-1', '::-p-text(Done by Aiko)'),
)

/**
 * Each key becomes part of a scene's name, and a key that begins with 'person' also gets the
 * larger window below. Every sequence starts from signed out, so it has to bring along all that it
 * needs.
 */
const steps: Readonly<Record<string, Step>> = {
  'signed-out': async () => {},
  start: inOrder(signIn, seen('form')),
  quiet: start,
  'not-findable': inOrder(
    start,
    invoke('social:saveMe', { findable: false }),
    seen('::-p-text(Change in Settings)'),
  ),
  friends: grove,
  requests: inOrder(requests, clickText('Requests (1)')),
  followers: inOrder(grove, clickText('Growing with you')),
  offline: inOrder(grove, world({ offline: true }), refresh),
  menu: inOrder(grove, click('More for Aiko')),
  leaf: inOrder(grove, click('More for Aiko'), clickText('Send a leaf')),
  'leaf-sent': inOrder(open('Aiko'), click('Send a leaf'), click('Proud of you')),
  search: inOrder(grove, seen('input[type=search]'), clickText('You grow with'), (page) =>
    page.type('input[type=search]', 'nobody'),
  ),
  add: inOrder(start, click('Add a friend'), type('a1k07q3m'), press('Enter'), seen('form b')),
  'add-wrong': inOrder(start, click('Add a friend'), type('aaaabbbb'), press('Enter')),
  person: inOrder(grove, buddies, click('Open Aiko'), seen('h1')),
  'person-long': open(longName),
  'person-pending': open('Ben'),
  'person-gone': inOrder(start, goTo('grove/nobody', '::-p-text(not available)')),
  block: inOrder(open('Aiko'), click('More for Aiko'), clickText('Block')),
  bell: inOrder(
    requests,
    friend('aiko', 'leaf', { word: 'proud' }),
    friend('aiko', 'invite', { title: 'Read before bed' }),
    friend('chen', 'goalInvite', { title: 'Walk the coast path together' }),
    refresh,
    (page) => page.locator('button[aria-label^="Notifications"]').click(),
  ),
  blocked: inOrder(
    grove,
    invoke('social:block', { userId: idOf('chen') }),
    goTo('settings?group=grove', 'button[aria-label^="Unblock"]'),
  ),
  profile: inOrder(grove, goTo('profile', '::-p-text(With friends)')),
  'profile-signed-out': goTo('profile', '::-p-text(With friends)'),
  'buddies-none': inOrder(start, toHabit),
  buddies: inOrder(grove, buddies, goTo(`habits/${habitId}`, '[aria-label="Send Aiko a leaf"]')),
  'shared-goal': inOrder(grove, sharedGoal),
  'shared-goal-assign': inOrder(grove, sharedGoal, (page) =>
    page.locator('li:last-child [aria-label^=Assign]').click(),
  ),
  'shared-goal-leave': inOrder(grove, sharedGoal, click('Leave')),
  palette: inOrder(start, chord('KeyK'), type('grove')),
  'invite-nobody': inOrder(start, toHabit, click('Invite a friend')),
  invite: inOrder(grove, toHabit, click('Invite a friend'), clickText('Aiko', '[role=dialog]')),
}

/**
 * Signing out comes last, so that the user's part in the grove is given up while still signed in.
 * main.ts runs this even when a scene's steps have failed, which keeps one failure from spoiling
 * the next scene.
 */
const backToNobody = inOrder(
  invoke('social:forgetMe', {}),
  world({ reset: true }),
  invoke('auth:signOut', {}),
)

/**
 * Four of the sequences are photographed a second time in a window 560 wide, under a name ending
 * in -narrow. 'grove-off' never signs in and so has nothing to undo.
 */
export const groveScenes: readonly Scene[] = [
  ...Object.entries(steps).map(([name, scene]): Scene => ({
    name: `grove-${name}`,
    data: 'week',
    route: 'grove',
    size: name.startsWith('person') ? [1280, 800] : [1000, 700],
    steps: scene,
    after: backToNobody,
  })),
  ...(['friends', 'requests', 'person-long', 'buddies'] as const).map((name): Scene => ({
    name: `grove-${name}-narrow`,
    data: 'week',
    route: 'grove',
    size: [560, 800],
    steps: steps[name]!,
    after: backToNobody,
  })),
  {
    name: 'grove-off',
    data: 'week',
    route: 'grove',
    storage: { 'app-settings': { grove: { enabled: false } } },
  },
]
