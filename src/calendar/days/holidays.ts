/** Sweden's public holidays and the eves that are kept like them. Other years show none. */
export const holidayTable2026 = [
  { date: '2026-01-01', title: "New Year's Day" },
  { date: '2026-01-06', title: 'Epiphany' },
  { date: '2026-04-03', title: 'Good Friday' },
  { date: '2026-04-04', title: 'Easter Eve' },
  { date: '2026-04-05', title: 'Easter Sunday' },
  { date: '2026-04-06', title: 'Easter Monday' },
  { date: '2026-05-01', title: 'May Day' },
  { date: '2026-05-14', title: 'Ascension Day' },
  { date: '2026-05-24', title: 'Whit Sunday' },
  { date: '2026-06-06', title: 'National Day' },
  { date: '2026-06-19', title: "Midsummer's Eve" },
  { date: '2026-06-20', title: "Midsummer's Day" },
  { date: '2026-10-31', title: "All Saints' Day" },
  { date: '2026-12-24', title: 'Christmas Eve' },
  { date: '2026-12-25', title: 'Christmas Day' },
  { date: '2026-12-26', title: 'Boxing Day' },
  { date: '2026-12-31', title: "New Year's Eve" },
] as const

const titles: ReadonlyMap<string, string> = new Map(holidayTable2026.map(({ date, title }) => [date, title]))

export const holidayOn = (key: string): string | undefined => titles.get(key)
