import type { Statement } from '@bridge/appBridge.ts'
import { startOfDay } from 'date-fns'
import { dayMs } from '@/dates/milliseconds.ts'
import { runQuery, runTogether } from '@/platform/index.ts'
import { unasked } from '@/platform/writeRows.ts'
import { getRewardMeta } from '@/rewards/ledger/rewardMetaService.ts'
import { mayAdd } from '@/store/housekeeping.ts'
import { gardenTiming } from '../model/growth.ts'
import { singleFlight } from './gardenTurns.ts'

const weekMs = 7 * dayMs

/** When the garden began, on whichever PC. */
export const gardenStart = (): Promise<string | undefined> => getRewardMeta<string>('garden_started')

export async function nextDrop(): Promise<string | undefined> {
  const [drop] = await runQuery<{ key: string }>(
    "SELECT key FROM garden_gifts WHERE kind = 'sun' AND payload = 'new' ORDER BY created_at ASC LIMIT 1",
  )
  return drop?.key
}

export const useDrop = (key: string): Statement => ({
  sql: "UPDATE garden_gifts SET payload = 'used' WHERE key = ? AND payload = 'new'",
  params: [key],
})

async function sunshineHeld(): Promise<number> {
  const [row] = await runQuery<{ drops: number }>(
    "SELECT count(*) AS drops FROM garden_gifts WHERE kind = 'sun' AND payload = 'new'",
  )
  return row?.drops ?? 0
}

async function gatherSunshine(): Promise<number> {
  const started = await gardenStart()
  if (!started || !(await mayAdd())) return 0
  const now = new Date()
  const since = Math.max(startOfDay(started).getTime() || 0, now.getTime() - weekMs)
  const room = gardenTiming.sunshineHeld - (await sunshineHeld())
  const sessions = await runQuery<{ id: string }>(
    `SELECT id FROM pomodoro_sessions
      WHERE (type = 'focus' OR type IS NULL) AND start_at >= ? AND duration_minutes >= ?
        AND 'sun:' || id NOT IN (SELECT key FROM garden_gifts)
      ORDER BY start_at ASC LIMIT ?`,
    [new Date(since).toISOString(), gardenTiming.sunshineMinutes, Math.max(0, room)],
  )
  await runTogether(
    sessions.map(({ id }) =>
      unasked({
        sql: "INSERT OR IGNORE INTO garden_gifts (key, kind, payload, created_at) VALUES (?, 'sun', 'new', ?)",
        params: [`sun:${id}`, now.toISOString()],
      }),
    ),
  )
  return sessions.length
}

/** Focus sessions bring drops of sunshine, which the garden keeps until they are given to a plant. */
export const sunshineService = {
  /** Answers how many drops came. A session that finds the garden full brings its drop later, within a week. */
  syncSunshine: (): Promise<number> => singleFlight('sun', gatherSunshine),

  /** Whether this session brought a drop, given away or not. */
  async sunshineForSession(sessionId: string | null | undefined): Promise<boolean> {
    if (!sessionId || !(await gardenStart())) return false
    await sunshineService.syncSunshine()
    const rows = await runQuery('SELECT key FROM garden_gifts WHERE key = ?', [`sun:${sessionId}`])
    return rows.length > 0
  },

  sunshineHeld,
}
