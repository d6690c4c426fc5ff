// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import { syncOff } from '@bridge/status.ts'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { AccountProvider } from './AccountProvider.tsx'
import { useAccount } from './accountStore.tsx'

afterEach(() => {
  cleanup()
  delete window.AppBridge
})

const OpenSheet = () => {
  const { openAccount } = useAccount()
  return <button onClick={() => openAccount('signin')}>Account</button>
}

test.each([
  ['then', true],
  ['no more once the person has signed out there', false],
])("another account's data are asked about after the account sheet, %s", async (_when, needsDecision) => {
  let status = syncOff
  let tell = (_told: { readonly email: string | null }) => {}
  const sync = {
    status: async () => status,
    onNeedsDecision: (listener: typeof tell) => {
      tell = listener
      return () => {}
    },
  }
  window.AppBridge = { sync } as unknown as AppBridge
  render(
    <ConfirmProvider>
      <AccountProvider>
        <OpenSheet />
      </AccountProvider>
    </ConfirmProvider>,
  )
  const user = userEvent.setup()
  await user.click(screen.getByText('Account'))
  await screen.findByLabelText('Email')
  const question = () => screen.queryByText('This PC already has other data')
  await act(async () => tell({ email: 'bob@example.com' }))
  expect(question()).toBeNull()
  status = { ...syncOff, needsDecision }
  await user.keyboard('{Escape}')
  await act(async () => {})
  expect(question() !== null).toBe(needsDecision)
})
