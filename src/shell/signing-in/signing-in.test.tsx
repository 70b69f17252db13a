import { createMemoryHistory, createRootRoute, createRoute, createRouter, RouterProvider } from '@tanstack/react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import * as backend from '#src/backend/backend.ts'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { readLastEmail, saveLastEmail } from './last-email.ts'
import { consumePendingInvite } from './pending-invite.ts'
import { askSignInNext, SignInGate } from './sign-in-gate.tsx'
import * as signingInExamples from './signing-in.examples.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({
  ...(await original()),
  startGuest: vi.fn(async () => {}),
  signIn: vi.fn(async () => {}),
  sendResetCode: vi.fn(async () => {}),
  resetWithEmailCode: vi.fn(async () => {}),
  resetPassword: vi.fn(async () => 'mara@tidepool.example'),
}))

const { startGuest, signIn, sendResetCode, resetWithEmailCode, resetPassword } = vi.mocked(backend)
const refusal = (word: string) => new Error(word)

beforeEach(() => {
  vi.clearAllMocks()
  localStorage.clear()
})
afterEach(() => vi.unstubAllGlobals())

/** Shows the gate where the address is that of an invite. */
function showGate(path = '/') {
  const root = createRootRoute({ component: SignInGate })
  const invite = createRoute({ getParentRoute: () => root, path: '/invite/$code' })
  const routeTree = root.addChildren([createRoute({ getParentRoute: () => root, path: '/' }), invite])
  render(
    <RouterProvider router={createRouter({ routeTree, history: createMemoryHistory({ initialEntries: [path] }) })} />,
  )
}
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
const email = () => page.getByRole('textbox', { name: 'Email' })
const password = (label = 'Password') => page.getByLabelText(label, { exact: true })

test('everybody can use it', () => checkExamples(signingInExamples))

test('somebody new becomes one guest, and gets the form when that fails', async () => {
  const answer = Promise.withResolvers<void>()
  startGuest.mockReturnValueOnce(answer.promise)
  showGate()
  await expect.element(page.getByText('Setting things up')).toBeInTheDocument()
  expect(startGuest).toHaveBeenCalledOnce()
  answer.reject(refusal('offline'))
  await expect.element(button('I already have an account')).toBeVisible()
  await expect.element(email()).toHaveFocus()
})

test('who was here before signs in; a refusal keeps what was typed', async () => {
  saveLastEmail(' mara@tidepool.example ')
  signIn.mockRejectedValueOnce(refusal('wrong'))
  showGate()
  await expect.element(password()).toHaveFocus()
  await userEvent.keyboard('secret words{Enter}')
  await expect.element(page.getByRole('alert')).toHaveTextContent("That email and password don't match.")
  expect(startGuest).not.toHaveBeenCalled()
  await expect.element(password()).toHaveValue('secret words')
  await email().fill('ben@tidepool.example')
  await userEvent.keyboard('{Enter}')
  await expect.poll(readLastEmail).toBe('ben@tidepool.example')
  expect(signIn).toHaveBeenLastCalledWith('ben@tidepool.example', 'secret words', false, undefined)
})

test('the rest of a sentence goes into no field', async () => {
  saveLastEmail('mara@tidepool.example')
  await userEvent.keyboard('See you at')
  showGate()
  await expect.element(password()).toBeVisible()
  await userEvent.keyboard(' noon')
  await expect.element(password()).toHaveValue('')
})

test('an account is made under the name that was typed', async () => {
  askSignInNext()
  showGate()
  await button('Create an account').click()
  await email().fill('ana@tidepool.example')
  await page.getByRole('textbox', { name: 'Username' }).fill('!!')
  await password().fill('secret words')
  await expect.element(button('Create account')).toBeDisabled()
  await page.getByRole('textbox', { name: 'Username' }).fill(' Ána K. ')
  await expect.element(page.getByText('@anak.')).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => signIn.mock.lastCall).toEqual(['ana@tidepool.example', 'secret words', true, 'Ána K.'])
})

test('an emailed code sets a new password', async () => {
  saveLastEmail('mara@tidepool.example')
  sendResetCode.mockRejectedValueOnce(refusal('limited'))
  showGate()
  await button('Forgot password?').click()
  await button('Email me a code').click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('A lot of accounts or codes came')
  await button('Email me a code').click()
  await expect.element(page.getByRole('textbox', { name: 'Reset code' })).toHaveFocus()
  await userEvent.keyboard('123456')
  await password('New password').fill('other words')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => resetWithEmailCode.mock.calls).toEqual([['mara@tidepool.example', '123456', 'other words']])
  expect(resetPassword).not.toHaveBeenCalled()
})

test("an admin's code isn't needed again when only the sign-in after it failed", async () => {
  const code = 'aB3d-E5fG-7hJ9-kL2m'
  askSignInNext()
  signIn.mockRejectedValueOnce(refusal('offline'))
  showGate()
  await button('Forgot password?').click()
  await button('I have a code').click()
  await userEvent.keyboard(code)
  await password('New password').fill('other words')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('alert')).toHaveTextContent("Can't reach harborloom")
  await button('Set password and sign in').click()
  await expect.poll(readLastEmail).toBe('mara@tidepool.example')
  expect([resetPassword.mock.calls, signIn.mock.calls]).toEqual([
    [[code, 'other words']],
    [0, 1].map(() => ['mara@tidepool.example', 'other words', false]),
  ])
})

test('signing in on the way to a server remembers its invite, once it is known to work', async () => {
  const preview = Promise.withResolvers<Response>()
  vi.stubGlobal('fetch', async () => (await preview.promise).clone())
  saveLastEmail('mara@tidepool.example')
  showGate('/invite/K7P2QX')
  await password().fill('secret words')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => signIn.mock.calls.length).toBe(1)
  expect(consumePendingInvite('K7P2QX')).toBe(false)
  preview.resolve(Response.json({ id: 's1', name: 'Shore Watchers', inviter: 'Ben', members: 2 }))
  await expect.element(page.getByRole('heading')).toHaveTextContent('Join Shore Watchers')
  await button('Sign in and join').click()
  await expect.poll(() => signIn.mock.calls.length).toBe(2)
  expect(['K7P2QX', 'K7P2QX'].map(consumePendingInvite)).toEqual([true, false])
})
