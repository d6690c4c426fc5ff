export type SectionName = 'intro' | 'A' | "A'" | 'B' | 'breakdown' | 'turnaround'

export type Section = {
  readonly section: SectionName
  readonly cycle: number
  /** What seeds the bar's choices within its cycle. */
  readonly seedBar: number
  readonly barInSection: number
  readonly sectionBars: number
}

const introBars = 2
const cycleForm = [
  { section: 'A', start: 0, bars: 8 },
  { section: "A'", start: 8, bars: 8 },
  { section: 'B', start: 16, bars: 8 },
  { section: 'breakdown', start: 24, bars: 4 },
  { section: 'turnaround', start: 28, bars: 4 },
] as const
const cycleBars = 32

const sectionOrder: readonly SectionName[] = ['intro', ...cycleForm.map(({ section }) => section)]
/** Seeds what a whole section shares. */
export const sectionIndex = (section: SectionName): number => sectionOrder.indexOf(section)

/** Where a bar, counted from the start of the playback, stands in the song. */
export function songSection(bar: number, startCycle: number): Section {
  if (bar < introBars) {
    return {
      section: 'intro',
      cycle: startCycle,
      seedBar: 100 + bar,
      barInSection: bar,
      sectionBars: introBars,
    }
  }
  const sinceIntro = bar - introBars
  const seedBar = sinceIntro % cycleBars
  const { section, start, bars } = cycleForm.findLast((part) => part.start <= seedBar)!
  return {
    section,
    cycle: startCycle + Math.floor(sinceIntro / cycleBars),
    seedBar,
    barInSection: seedBar - start,
    sectionBars: bars,
  }
}
