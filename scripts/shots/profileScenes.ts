import { click, inOrder, seen, type Scene } from './scene.ts'

const route = 'profile'
const person = {
  'user-profile': {
    name: 'Robin Halvorsen',
    bio: 'Runs a small print studio by the harbour and learns the guitar, slowly.',
    photo: null,
    color: 'teal',
    mission: 'So that the booklets outlive me.',
    values: ['Craft', 'Kindness', 'Patience'],
  },
}
const edit = inOrder(click('Edit profile'), seen('#edit-profile input:focus'))

export const profileScenes: readonly Scene[] = [
  { name: 'profile', data: 'week', route, storage: person },
  { name: 'profile-years', data: 'heavy', route, storage: person },
  { name: 'profile-first-day', data: 'empty', route },
  { name: 'profile-narrow', data: 'week', route, storage: person, size: [560, 900] },
  { name: 'profile-edit', data: 'week', route, storage: person, steps: edit },
  { name: 'profile-edit-narrow', data: 'week', route, size: [450, 800], steps: edit },
  {
    name: 'profile-ribbon',
    data: 'heavy',
    route,
    storage: person,
    steps: (page) => page.locator('svg[aria-label$="four rows."]').hover(),
  },
]
