import { expect, test } from 'vitest'
import { newAccount } from '../../tests/cloud.ts'
import { openPc } from './testPc.ts'

test.each(['the same PC', 'the PC whose clock is right'])(
  'a row that is put back on a PC whose clock lags stays, after a delete on %s',
  async (where) => {
    const { client, userId } = await newAccount()
    const right = await openPc({ client, userId })
    const lagging = await openPc({ client, userId, now: () => Date.now() - 3_600_000 })
    const settle = async () => {
      for (const pc of [right, lagging, right, lagging]) await pc.engine.cycle()
    }
    const link = "INSERT INTO note_labels (note_id, label_id) VALUES ('note', 'label')"
    right.store._run(link)
    await settle()
    ;(where === 'the same PC' ? lagging : right).store._run('DELETE FROM note_labels')
    await settle()
    lagging.store._run(link)
    await settle()
    expect([right.rows('note_labels').length, lagging.rows('note_labels').length]).toEqual([1, 1])
  },
  120_000,
)
