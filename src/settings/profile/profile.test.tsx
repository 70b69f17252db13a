import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { sampleAccount } from '#modules/testing/sample-rows.ts'
import { AccountNotDeleted } from '#src/backend/account-endpoints.ts'
import * as session from '#src/backend/backend.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { uploadFile } from '#src/backend/uploads/upload-file.ts'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { DeleteAccountFlow } from './delete-account-flow.tsx'
import * as profileExamples from './profile.examples.tsx'
import { ProfileEditor } from './profile-editor.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({
  ...(await original()),
  currentProfileId: () => 'me',
  deleteAccount: vi.fn(),
  signOut: vi.fn(async () => {}),
}))
vi.mock(import('#src/backend/uploads/upload-file.ts'), () => ({ uploadFile: vi.fn(async () => 'key1/me.png') }))
const deleteAccount = vi.mocked(session.deleteAccount)
const signOut = vi.mocked(session.signOut)
const upload = vi.mocked(uploadFile)

beforeEach(() => {
  for (const mock of [deleteAccount, signOut, upload]) mock.mockClear()
})

test('everybody can use them', () => checkExamples(profileExamples))

function edit(own: Parameters<typeof sampleAccount>[1]) {
  const setProfile = vi.fn((_patch: Record<string, unknown>): unknown => ({
    account: sampleAccount('me', own),
    replacedAvatar: null,
  }))
  const backend = fakeBackend({ 'account.get': () => sampleAccount('me', own), 'account.setProfile': setProfile })
  renderWith(backend, <ProfileEditor />, 'me')
  return setProfile
}
const sent = (setProfile: ReturnType<typeof edit>) =>
  setProfile.mock.calls.map(([input]) =>
    Object.fromEntries(Object.entries(input).filter(([name]) => name !== 'id' && name !== 'requestId')),
  )

test('a status is saved with the time after which it goes; an emptied name is taken off', async () => {
  const setProfile = edit({ name: 'mara', displayName: 'Mara', customStatus: 'Away' })
  await userEvent.click(page.getByRole('combobox', { name: 'Clear after' }))
  await userEvent.click(page.getByRole('option', { name: '1 hour' }))
  await expect.poll(() => sent(setProfile)).toEqual([{ customUntil: expect.any(String) }])
  await userEvent.fill(page.getByRole('textbox', { name: 'Custom status' }), 'Back soon')
  await userEvent.fill(page.getByRole('textbox', { name: 'Display name' }), '  ')
  await userEvent.keyboard('{Enter}')
  await expect
    .poll(() => sent(setProfile).slice(1))
    .toEqual([{ customStatus: 'Back soon', customUntil: expect.any(String) }, { displayName: null }])
  const until = Date.parse(String(sent(setProfile)[1]?.customUntil)) - Date.now()
  expect(until / 60_000).toBeCloseTo(60, 0)
  await expect.element(page.getByRole('status')).toHaveTextContent('Saved')
})

test('a status that has ended isn’t there any more', async () => {
  edit({ customStatus: 'Away', customUntil: '2026-01-01T00:00:00.000Z' })
  await expect.element(page.getByRole('textbox', { name: 'Custom status' })).toHaveValue('')
  expect(page.getByText(/^Clears at/).query()).toBeNull()
})

const photo = async (type: string, name: string) => {
  const canvas = new OffscreenCanvas(900, 600)
  canvas.getContext('2d')?.fillRect(0, 0, 900, 600)
  return new File([await canvas.convertToBlob()], name, { type })
}
const fileInput = () => {
  const input = document.querySelector<HTMLInputElement>('input[type=file]')
  if (!input) throw new Error('No file can be picked')
  return input
}

test('a picture is framed first, and kept as a square of 512 pixels; one that moves stays as it is', async () => {
  const setProfile = edit({})
  await expect.element(page.getByRole('button', { name: 'Upload photo' })).toBeVisible()
  await userEvent.upload(fileInput(), await photo('image/png', 'me.at.sea.png'))
  await expect.element(page.getByRole('slider', { name: 'Crop' })).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Save photo' }))
  await expect.poll(() => sent(setProfile)).toEqual([{ avatar: 'key1' }])
  const file = upload.mock.calls[0]?.[0]
  const { width, height } = await createImageBitmap(file ?? new Blob())
  expect([file?.name, width, height]).toEqual(['me.at.sea.png', 512, 512])

  const moving = await photo('image/gif', 'wave.gif')
  await userEvent.upload(fileInput(), moving)
  await expect.poll(() => upload.mock.calls[1]?.[0].name).toBe('wave.gif')
})

const remove = page.getByRole('button', { name: 'Delete account' })
const word = page.getByRole('textbox', { name: 'Type DELETE to confirm' })

test('an account is deleted only with its proof; nobody hears that it failed once it is gone', async () => {
  const check = Promise.withResolvers<Awaited<ReturnType<typeof session.deleteAccount>>>()
  deleteAccount.mockReturnValueOnce(check.promise)
  const close = vi.fn()
  render(<DeleteAccountFlow onClose={close} />)
  await userEvent.fill(word, ' delete ')
  await userEvent.fill(page.getByLabelText('Password', { exact: true }), 'secret')
  await expect.element(remove).toBeDisabled()
  check.resolve({ proof: 'code', servers: [] })
  const code = page.getByRole('textbox', { name: 'Code' })
  await userEvent.fill(code, '12345')
  await expect.element(remove).toBeDisabled()
  await userEvent.fill(code, '123456 ')
  signOut.mockRejectedValueOnce(new Error('offline'))
  const deletion = Promise.withResolvers<undefined>()
  deleteAccount.mockReturnValueOnce(deletion.promise)
  await userEvent.click(remove)
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('button', { name: 'Cancel' })).toBeDisabled()
  expect(close).not.toHaveBeenCalled()
  deletion.resolve(undefined)
  await expect.element(page.getByRole('heading')).toHaveTextContent('Your account is deleted')
  expect(deleteAccount.mock.lastCall).toEqual([{ confirm: 'DELETE', password: 'secret', code: '123456' }])
  await userEvent.click(page.getByRole('button', { name: 'Sign out' }))
  await expect.poll(() => signOut.mock.calls.length).toBe(2)
  expect(deleteAccount).toHaveBeenCalledTimes(2)
})

test('whoever turns out to own a server has to hand it on', async () => {
  deleteAccount.mockResolvedValueOnce({ proof: 'none', servers: [] })
  deleteAccount.mockRejectedValueOnce(new AccountNotDeleted('Hand on the servers first.', [{ name: 'Tidepool' }]))
  render(<DeleteAccountFlow onClose={vi.fn()} />)
  await userEvent.fill(word, 'DELETE')
  await userEvent.click(remove)
  await expect.element(page.getByText('You own a server: Tidepool.')).toBeVisible()
  await expect.element(remove).not.toBeInTheDocument()
})
