/*
 * Gives callers a complete accounts object that reads as signed out: sessions are null, listeners
 * are never called, and signing out answers with an error instead of throwing.
 */
import type { Accounts } from './accounts.ts'

/** Stands for accounts that could not start. */
export const nobody: Accounts = {
  known: Promise.resolve(),
  getSyncSession: () => null,
  getSocialSession: () => null,
  onSessionChange: () => () => {},
  onBeforeSignOut: () => () => {},
  signOut: async () => ({
    ok: false,
    error: {
      code: 'unavailable',
      message: 'Accounts are not available right now. Your data is safe on this PC.',
    },
  }),
}
