import { isRecord, parseJson } from './pageStorage.ts'

/** The text of this PC and of the database; answers the text that both should hold. */
export type Merge = (local: string, database: string) => string

type Entry = Record<string, unknown>
const entries = (list: unknown): Entry[] => (Array.isArray(list) ? list.filter(isRecord) : [])
const byText = (field: string) => (a: Entry, b: Entry) => {
  const [left, right] = [String(a[field] ?? ''), String(b[field] ?? '')]
  return left < right ? -1 : left > right ? 1 : 0
}

function mergeLists(join: (entries: readonly Entry[]) => Entry[]): Merge {
  return (local, database) => {
    const [ours, theirs] = [parseJson(local), parseJson(database)]
    if (ours === undefined || theirs === undefined) return database
    return JSON.stringify(join([...entries(ours), ...entries(theirs)]))
  }
}

const albumLimit = 300

function joinAlbum(flowers: readonly Entry[]): Entry[] {
  const kept = new Map<unknown, Entry>()
  for (const flower of flowers) if (flower.id && !kept.has(flower.id)) kept.set(flower.id, flower)
  return [...kept.values()].sort(byText('pressedAt')).slice(-albumLimit)
}

const minutesOf = (day: Entry): number => Number(day.minutes) || 0

function joinHistory(days: readonly Entry[]): Entry[] {
  const kept = new Map<unknown, Entry>()
  for (const day of days) {
    const known = kept.get(day.date)
    if (day.date && (!known || minutesOf(day) > minutesOf(known))) kept.set(day.date, day)
  }
  return [...kept.values()].sort(byText('date'))
}

/** Lists that two PCs both add to: choosing the newer one would lose the entries of the other. */
export const mergeRules: Readonly<Record<string, Merge | undefined>> = {
  garden_album: mergeLists(joinAlbum),
  focus_history: mergeLists(joinHistory),
}
