/** The rules of habits: pure functions of a habit, its logs and a moment. */
export * from './habitDays.ts'
export * from './habitInsights.ts'
export * from './habitSchedule.ts'
export * from './habitStats.ts'
export * from './habitWords.ts'
