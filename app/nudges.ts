const writesSync = /^\s*(insert|update|delete|replace|commit)\b/i
const writesGoals =
  /^\s*(?:insert|update|delete|replace)\b[\s\S]*\b(?:goals|goal_phases|goal_steps|goal_activity)\b/i

/** Which services want to know of a statement that succeeded. */
export function nudgesOf(sql: string): { readonly sync: boolean; readonly grove: boolean } {
  return { sync: writesSync.test(sql), grove: writesGoals.test(sql) }
}
