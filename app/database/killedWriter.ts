/** Run by the crash test as a process of its own: writes without end and names each write that was answered. */
import { appendFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseManager } from './DatabaseManager.ts'

const [folder = '', round = ''] = process.argv.slice(2)
console.log = () => {}

const store = new DatabaseManager({ folder })
await store.init()
for (let turn = 0; ; turn += 1) {
  const id = `${round}-${turn}`
  await store.queryTogether([
    { sql: 'INSERT INTO notes (id, content) VALUES (?, ?)', params: [id, id.repeat(2000)] },
    { sql: 'INSERT INTO note_labels (note_id, label_id) VALUES (?, ?)', params: [id, round] },
  ])
  if (turn % 3 === 0) await store.query('UPDATE notes SET title = ? WHERE title IS NULL', [round])
  appendFileSync(join(folder, 'answered.txt'), `${id}\n`)
}
