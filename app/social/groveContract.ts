import { testPeople } from './groveContract/people.ts'
import { testSharedItems } from './groveContract/sharedItems.ts'
import { createVisitors, type Visitor } from './groveContract/visitors.ts'

export type { Visitor } from './groveContract/visitors.ts'

/**
 * The rules of Grove's backend, which the simulated world and the real database both keep. `enter` signs in somebody
 * whom nobody knows yet.
 */
export function testGroveContract(enter: () => Promise<Visitor>): void {
  const visitors = createVisitors(enter)
  testPeople(visitors)
  testSharedItems(visitors)
}
