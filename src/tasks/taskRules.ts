/** What the task screens decide about a day, as pure functions of rows and `now`. Weeks start on Monday here. */
export * from './taskDates.ts'
export * from './taskLists.ts'
export * from './today/taskNudges.ts'
export * from './taskStats.ts'
