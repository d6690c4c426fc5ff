// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, it, vi } from 'vitest'
import type { AuthOperation } from '@bridge/account.ts'
import type { AppBridge } from '@bridge/appBridge.ts'
import { syncOff } from '@bridge/status.ts'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { signedOutStatus } from '@/platform/index.ts'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { AccountContext, type AccountValue } from '../accountStore.tsx'
import AccountSheet from './AccountSheet.tsx'

afterEach(() => {
  cleanup()
  delete window.AppBridge
})

const refuse = (code: string) => ({ ok: false, error: { code, message: `No: ${code}` } })

/** A sheet whose server gives these answers, one after the other, and then agrees. */
function open(answers: Partial<Record<AuthOperation, readonly object[]>>) {
  const asked: string[] = []
  const left = new Map(Object.entries(answers).map(([operation, list]) => [operation, [...list]]))
  const auth = new Proxy({} as AppBridge['auth'], {
    get: (_target, operation: string) => async () => {
      asked.push(operation)
      return left.get(operation)?.shift() ?? { ok: true, resendSeconds: 60 }
    },
  })
  window.AppBridge = { auth } as AppBridge
  const onClose = vi.fn()
  render(
    <ConfirmProvider>
      <AccountSheet initialView="auto" status={signedOutStatus} onClose={onClose} onSignOut={vi.fn()} />
    </ConfirmProvider>,
  )
  const user = userEvent.setup()
  const press = (name: string) => user.click(screen.getByRole('button', { name }))
  const fill = (label: string, text: string) => user.type(screen.getByLabelText(label), text)
  return { asked, onClose, user, press, fill }
}

it('signs in with an account whose code was taken although the answer got lost', async () => {
  const { asked, onClose, user, press, fill } = open({
    verifySignup: [refuse('offline'), refuse('invalid_code')],
  })
  await press('Create an account')
  await fill('Email', 'ada@example.com')
  await fill('Password', 'marigold{Enter}')
  await screen.findByText(/We sent a 6-digit code/)
  await user.keyboard('123456')
  await screen.findByText('No: offline')
  await user.keyboard('123456')
  await screen.findByText('Your account is ready. You are signed in.')
  await user.keyboard('{Escape}')
  expect(onClose).toHaveBeenCalledOnce()
  expect(asked).toEqual(['signUp', 'verifySignup', 'verifySignup', 'signIn'])
})

it('waits for the mailed code and the new password, and leaves nobody signed in without one', async () => {
  const { asked, onClose, user, press, fill } = open({})
  const pressBeside = () => user.click(screen.getByRole('dialog').parentElement!)
  await press('Forgot password?')
  await fill('Email', 'ada@example.com{Enter}')
  await screen.findByText(/If there is no account/)
  await pressBeside()
  await press('Keep editing')
  await user.paste('123 456')
  await screen.findByText(/Your code worked/)
  await pressBeside()
  expect(onClose).not.toHaveBeenCalled()
  await press('Discard')
  expect(onClose).toHaveBeenCalledOnce()
  expect(asked).toEqual(['forgot', 'verifyRecovery', 'signOut'])
})

it.each([
  ['signIn', 'email_not_confirmed', 'Send me a new code', 'resendSignup'],
  ['signUp', 'user_exists', 'Sign in instead', null],
] as const)('after "%s" answers %s it offers "%s"', async (operation, code, offer, next) => {
  const { asked, press, fill } = open({ [operation]: [refuse(code)] })
  if (operation === 'signUp') await press('Create an account')
  await fill('Email', 'ada@example.com')
  await fill('Password', 'marigold{Enter}')
  await screen.findByText(`No: ${code}`)
  await press(offer)
  await screen.findByText(next ? /We sent a 6-digit code/ : /Welcome back/)
  expect(asked).toEqual(next ? [operation, next] : [operation])
})

const note = "INSERT INTO notes (id, title) VALUES ('n', 'To the lawyer')"
it.each([
  ['a PC that was used without an account', note, null, 1],
  ['an empty PC', "INSERT INTO garden_plants (id, species) VALUES ('starter', 'sunflower')", null, 0],
  ['a PC that has synced before', note, '2026-03-01T10:00:00.000Z', 0],
])('on %s it says what signing in brings along', async (_pc, sql, lastSyncedAt, count) => {
  const { query, statements } = await openPageDatabase()
  await query(sql)
  const account = { syncStatus: { ...syncOff, lastSyncedAt } } as AccountValue
  render(
    <AccountContext value={account}>
      <AccountSheet initialView="signin" status={signedOutStatus} onClose={vi.fn()} onSignOut={vi.fn()} />
    </AccountContext>,
  )
  await vi.waitFor(() => expect(statements).toHaveLength(1))
  await act(async () => {})
  expect(screen.queryAllByText(/will join your account/)).toHaveLength(count)
})
