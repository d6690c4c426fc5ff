import { expect, test } from 'vitest'
import { nudgesOf } from './nudges.ts'

test.each([
  ['INSERT INTO goal_steps (id) VALUES (?)', true, true],
  ['  update tasks SET title = ?', true, false],
  ['SELECT * FROM goals', false, false],
  ['COMMIT', true, false],
  ['DELETE FROM my_goals_old', true, false],
  ['updates goals', false, false],
])('%s nudges sync: %s, Grove: %s', (sql, sync, grove) => {
  expect(nudgesOf(sql)).toEqual({ sync, grove })
})
