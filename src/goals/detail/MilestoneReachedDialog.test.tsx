// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { GoalPhase } from '../goal.ts'
import { MilestoneReachedDialog } from './MilestoneReachedDialog.tsx'

const person = (id: string | null, name: string) => ({ id, name, photo: null, isMe: id === null })
const me = person(null, 'Ada')

test.each([
  ['personal', null, [me], null],
  ['shared', 'g', [me, person('b', 'Bo'), person('c', 'Cy')], /^Bo and Cy can read this/],
  ['shared, with people not known yet', 'g', [me], /^Everyone in this goal can read this/],
])('whoever writes about a milestone knows who will read it: %s', (_name, shared_id, people, readers) => {
  const milestone = { id: 'm', goal_id: 'g', title: 'First bay', shared_id } as GoalPhase
  render(
    <MilestoneReachedDialog
      milestone={milestone}
      people={people}
      onClose={() => undefined}
      onFinish={async () => true}
    />,
  )
  expect(screen.queryByText(readers ?? /can read/) !== null).toBe(readers !== null)
  cleanup()
})
