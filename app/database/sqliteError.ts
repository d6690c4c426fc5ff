/** What SQLite calls the failure, as in "SQLITE_BUSY"; empty for a failure of another kind. */
export function sqliteCode(error: unknown): string {
  const code = (error as { readonly code?: unknown } | null)?.code
  return typeof code === 'string' && code.startsWith('SQLITE_') ? code : ''
}
