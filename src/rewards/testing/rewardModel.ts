/*
 * Reckons coins, xp, freezes and badges from a plain list of deeds, without a ledger. A caller
 * hands the whole list to settle after a change; it pays what is new and then works out frozen
 * days, comeback and badges in that order, since the later steps read what the earlier ones have
 * set. Payments, frozen days and badges stay in the object between calls, so the result depends on
 * when settle was called and not on the last list alone.
 */
import { addDays } from 'date-fns'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { fnv1a } from '@/random/seeded.ts'

/** One thing that a person did, as a test made it up. */
export type Deed = {
  readonly kind: 'task' | 'focus' | 'habit'
  /** What is paid once, however often it is done. */
  readonly key: string
  readonly at: Date
  readonly title?: string
  readonly picked?: boolean
  readonly high?: boolean
  readonly minutes?: number
  readonly more?: boolean
}
type Paid = {
  readonly key: string
  readonly kind: string
  readonly day: string
  readonly coins: number
  readonly xp: number
}

const next = (day: string, by = 1) => dayKey(addDays(dayOfKey(day)!, by))

/**
 * The rewards as one would reckon them by hand: no ledger and no corrections, only what each deed is worth and whether
 * it still stands.
 */
export class RewardModel {
  /**
   * Entries are added and not taken out again: an undone deed still uses up room on its day and
   * still counts towards the halving of later ones.
   */
  private readonly paid: Paid[] = []
  private held = 1
  private readonly frozen = new Set<string>()
  private readonly weeksRewarded = new Set<string>()
  private checked = ''
  readonly badges = new Set<string>()

  constructor(private readonly start: Date) {}

  private roomOn(day: string): number {
    // All kinds share the 60 coins of a day. After 57 have been paid, a deed worth 8 brings 3; its
    // xp is not cut.
    const earned = this.paid.filter((entry) => entry.day === day).reduce((sum, { coins }) => sum + coins, 0)
    return Math.max(0, 60 - earned)
  }

  private pay(entry: Paid): void {
    this.paid.push({ ...entry, coins: Math.min(entry.coins, this.roomOn(entry.day)) })
  }

  private payDeed(deed: Deed): void {
    const day = dayKey(deed.at)
    const sameDay = this.paid.filter((entry) => entry.kind === deed.kind && entry.day === day).length
    const entry = { key: deed.key, kind: deed.kind, day }
    if (deed.kind === 'habit') this.pay({ ...entry, coins: deed.more ? 4 : 3, xp: deed.more ? 10 : 8 })
    if (deed.kind === 'focus' && deed.minutes! >= 10) {
      // 25 minutes give 5 + 2 = 7 coins and 25 xp; as the seventh session of the day, 3 coins and
      // 13 xp.
      const coins = Math.min(12, Math.floor(deed.minutes! / 5)) + (deed.minutes! >= 25 ? 2 : 0)
      const xp = Math.min(60, deed.minutes!)
      const halves = sameDay >= 6
      this.pay({
        ...entry,
        coins: halves ? Math.floor(coins / 2) : coins,
        xp: halves ? Math.ceil(xp / 2) : xp,
      })
    }
    if (deed.kind === 'task') {
      const real = deed.title!.length >= 3
      let coins = real ? 4 + (deed.picked ? 2 : 0) + (deed.high ? 2 : 0) : 1
      let xp = real ? 10 + (deed.picked ? 5 : 0) : 2
      // A picked task of high priority is worth 8 coins and 15 xp, from the seventh of the day on
      // 4 and 8, and from the thirteenth on 0 and 2.
      if (sameDay >= 6) [coins, xp] = [Math.floor(coins / 2), Math.ceil(xp / 2)]
      if (sameDay >= 12) [coins, xp] = [0, 2]
      this.pay({ ...entry, coins, xp })
      if (real && sameDay < 6 && fnv1a(`lucky:${deed.key}`) % 12 === 0)
        this.pay({ ...entry, kind: 'lucky', coins: 3, xp: 0 })
    }
  }

  /** Looks at everything that stands, as the application does after each change. */
  settle(deeds: readonly Deed[], now: Date): void {
    const known = new Set(this.paid.map(({ kind, key }) => kind + key))
    for (const deed of deeds.toSorted((a, b) => a.at.getTime() - b.at.getTime())) {
      if (deed.at < this.start || known.has(deed.kind + deed.key)) continue
      known.add(deed.kind + deed.key)
      this.payDeed(deed)
    }
    const today = dayKey(now)
    const active = this.activeDays(deeds).filter((day) => day <= today)
    this.freeze(active, today, now)
    this.welcomeBack(active, today)
    this.unlock(deeds, active, now)
  }

  activeDays(deeds: readonly Deed[]): string[] {
    // Five minutes of focus make a day active although payment begins at ten. A habit names its
    // day after the @ in its key, and that day counts, not the one of its time.
    const showing = deeds.filter((deed) => deed.kind !== 'focus' || deed.minutes! >= 5)
    return [
      ...new Set(showing.map(({ kind, key, at }) => (kind === 'habit' ? key.split('@')[1]! : dayKey(at)))),
    ].sort()
  }

  streak(active: readonly string[], now: Date): number {
    let day = dayKey(now)
    // A day that is still without a deed does not break the streak: counting then begins at
    // yesterday. Frozen days bridge a gap but add nothing.
    if (!active.includes(day)) day = next(day, -1)
    let days = 0
    for (; active.includes(day) || this.frozen.has(day); day = next(day, -1))
      if (active.includes(day)) days += 1
    return days
  }

  private freeze(active: readonly string[], today: string, now: Date): void {
    const last = active.at(-1)
    for (const day of this.frozen)
      if (!last || day > last) {
        this.frozen.delete(day)
        this.held = Math.min(2, this.held + 1)
      }
    if (this.checked > today) this.checked = today
    // On the first call the gaps before the last active day are taken as settled, so no freeze is
    // spent on them.
    this.checked ||= last ?? today
    let missed: string[] = []
    if (active[0])
      for (let day = active[0]; day <= last!; day = next(day)) {
        if (!active.includes(day)) {
          if (!this.frozen.has(day)) missed.push(day)
          continue
        }
        // A gap is covered whole or not at all, and not before a later active day closes it. With
        // one freeze held, a missed Tuesday between Monday and Wednesday is frozen and none is
        // left.
        if (day > this.checked && missed.length <= this.held) {
          this.held -= missed.length
          for (const covered of missed) this.frozen.add(covered)
        }
        missed = []
      }
    if (last) this.checked = last
    let since: string[] = []
    // Days up to the last rewarded one are dropped, so another freeze takes seven further active
    // days.
    for (const day of active.slice(active.length - this.streak(active, now)))
      since = this.weeksRewarded.has(day) ? [] : [...since, day]
    for (; since.length >= 7; since = since.slice(7)) {
      if (since[6]! < dayKey(this.start)) continue
      this.weeksRewarded.add(since[6]!)
      this.held = Math.min(2, this.held + 1)
    }
  }

  private welcomeBack(active: readonly string[], today: string): void {
    const before = active.at(-2)
    if (
      active.at(-1) !== today ||
      !before ||
      this.paid.some(({ kind, day }) => kind === 'restart' && day === today)
    )
      return
    // Active on the 1st and again on the 5th leaves three missed days and pays; had one of them
    // been frozen, it would not.
    let missed = 0
    for (let day = next(before); day < today; day = next(day)) if (!this.frozen.has(day)) missed += 1
    if (missed >= 3) this.pay({ key: today, kind: 'restart', day: today, coins: 8, xp: 20 })
  }

  private unlock(deeds: readonly Deed[], active: readonly string[], now: Date): void {
    const tasks = new Set(deeds.filter(({ kind }) => kind === 'task').map(({ key }) => key)).size
    const earned = {
      'first-step': tasks >= 1,
      'ten-tasks': tasks >= 10,
      'active-30': active.length >= 30,
      'show-7': this.streak(active, now) >= 7,
      comeback: this.paid.some(({ kind }) => kind === 'restart'),
    }
    for (const [id, isEarned] of Object.entries(earned)) if (isEarned) this.badges.add(id)
  }

  /** Coins of everything paid that still stands; focus, finds and comebacks cannot be undone. */
  totals(deeds: readonly Deed[]): { readonly coins: number; readonly xp: number } {
    const standing = new Set(deeds.map(({ kind, key }) => kind + key))
    const counted = this.paid.filter(
      ({ kind, key }) => (kind !== 'task' && kind !== 'habit') || standing.has(kind + key),
    )
    return {
      coins: counted.reduce((sum, { coins }) => sum + coins, 0),
      xp: counted.reduce((sum, { xp }) => sum + xp, 0),
    }
  }

  freezes() {
    return { held: this.held, frozenDays: [...this.frozen].sort() }
  }
}
