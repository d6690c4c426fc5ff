/** What the application knows of a working day: rules of plain rows and a moment, and the steps that end a day. */
export * from './day/carryOver.ts'
export * from './day/goalRows.ts'
export * from './day/nowCards.ts'
export * from './day/sections.ts'
export * from './day/showUpWeek.ts'
export * from './day/suggestions.ts'
export * from './day/timeline.ts'
export * from './day/words.ts'
