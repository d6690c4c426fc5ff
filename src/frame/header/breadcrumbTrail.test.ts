import { expect, it } from 'vitest'
import { breadcrumbTrail } from './breadcrumbTrail.ts'

const pages = { goals: [{ id: '42', title: 'Launch' }], habits: [{ id: 'h1', title: 'Read' }] }

it.each([
  ['/', [{ label: 'Today' }]],
  ['/goals', [{ label: 'Goals' }]],
  ['/goals/42', [{ label: 'Goals', to: '/goals' }, { label: 'Launch' }]],
  ['/goals/7', [{ label: 'Goals', to: '/goals' }, { label: 'Goal' }]],
  ['/habits/h1', [{ label: 'Habits', to: '/habits' }, { label: 'Read' }]],
  ['/momentum/garden', [{ label: 'Momentum', to: '/momentum' }, { label: 'Garden' }]],
  ['/grove/u1', [{ label: 'Grove', to: '/grove' }, { label: 'Friend' }]],
  ['/constructor', [{ label: 'Pellmora' }]],
])('names where %s is', (path, trail) => {
  expect(breadcrumbTrail(path, pages)).toEqual(trail)
})
