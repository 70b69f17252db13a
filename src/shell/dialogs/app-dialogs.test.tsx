import { useState, useSyncExternalStore } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import {
  sampleAccount,
  sampleBot,
  sampleChannel,
  sampleChat,
  sampleMember,
  sampleServer,
} from '#modules/testing/sample-rows.ts'
import * as session from '#src/backend/backend.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { isDeletedHere } from '#src/host/drafts/lost-drafts.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { DialogRequest } from '#src/navigation/dialog-request.ts'
import { toChatNativeSelf } from '#src/people/looks/chat-person.ts'
import { toChatNativeChannel } from '#src/places/directory/chat-channel.ts'
import { toChatNativeMember } from '#src/places/directory/chat-member.ts'
import { toChatNativeServer } from '#src/places/directory/chat-server.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { saveEdit } from '../workspace/save-edit.ts'
import { WorkspaceContext, type WorkspaceState } from '../workspace/workspace-state.ts'
import * as dialogExamples from './app-dialogs.examples.tsx'
import { AppDialogs } from './app-dialogs.tsx'
import { BotComputer } from './bot-computer.tsx'
import { ChannelAccessDialog } from './places/channel-access-dialog.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({
  ...(await original()),
  currentProfileId: () => 'me',
  claim: vi.fn(async () => {}),
  makeResetCode: vi.fn(),
  verifyEmail: vi.fn(async () => {}),
}))

const [navigate, mark] = [vi.fn(), vi.fn()]
beforeEach(() => {
  for (const mock of [navigate, mark]) mock.mockClear()
  servers.set([server])
})

const shore = toChatNativeServer(sampleServer('s1', { name: 'Shore', ownerId: 'me' }))
const server = {
  ...shore,
  channels: [toChatNativeChannel(sampleChannel('c1', { name: 'plans', private: true }))],
  members: ['ana', 'ben', 'cleo'].map(id => toChatNativeMember(sampleMember(id))),
  can: [],
}

/** Those that the person is in; the first is open. */
const servers = valueStore<readonly (typeof server)[]>([])

/** Asks for a dialog in an open server. Answers which one is asked for now. */
function ask(request: DialogRequest, backend: ReturnType<typeof fakeBackend>) {
  let asked: DialogRequest | null = request
  function Workspace() {
    const [dialog, setDialog] = useState<DialogRequest | null>(request)
    asked = dialog
    const me = toChatNativeSelf(sampleAccount('me'))
    const welcomeSteps = { done: [], mark }
    // The dialogs read no more than this.
    const here = useSyncExternalStore(servers.subscribe, servers.get)
    const known: Partial<WorkspaceState> = {
      me,
      server: here[0],
      servers: here,
      navigate,
      saveEdit,
      welcomeSteps,
    }
    return (
      <WorkspaceContext value={{ ...(known as WorkspaceState), setDialog }}>
        <AppDialogs dialog={dialog} />
      </WorkspaceContext>
    )
  }
  renderWith(backend, <Workspace />, 'me')
  return () => asked
}
const button = (name: string) => page.getByRole('button', { name, exact: true })
const notices = () => defaultToaster.toasts().map(({ title }) => title)
const refuse = (message: string) => {
  throw new RpcError('NOT_ALLOWED', message, 403)
}
const nothing = () => ({})

test('everybody can use them', () => checkExamples(dialogExamples))

test('a category leads to its first channel, which is made there, and once however often its answer is lost', async () => {
  const create = vi.fn((_input: Record<string, unknown>): unknown => sampleChannel('c2'))
  create.mockImplementationOnce(() => refuse('Not there.'))
  const asked = ask({ kind: 'createCategory' }, fakeBackend({ 'channel.create': create }))
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  await userEvent.keyboard('Trips{Enter}')
  await expect.element(page.getByRole('heading')).toHaveTextContent('Create a channel in Trips')
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  await userEvent.keyboard('lofoten{Enter}')
  await expect.poll(notices).toContain('Not there.')
  await userEvent.keyboard('{Enter}')
  await expect.poll(asked).toBeNull()
  const [first, second] = create.mock.calls.map(([input]) => input)
  expect(second).toEqual(first)
  expect([second?.category, navigate.mock.calls]).toEqual(['Trips', [['/channels/s1/c2']]])
})

test('people who may see a channel go on seeing it when others join or go', async () => {
  const right = { scopeId: 'server:s1', object: 'channel:c1', relation: 'can_view_channel' }
  const at = '2026-11-27T12:05:00.000Z'
  const grant = (subject: string) => ({ ...right, subject, grantedBy: 'me', grantedAt: at })
  const backend = fakeBackend({
    'capability.list': () => [grant('user:ana'), grant('user:ben'), grant('user:gone')],
    'capability.grant': ({ subject }) => grant(String(subject)),
    'channel.configure': () => sampleChannel('c1'),
    'capability.revoke': () => ({ ...right, removed: 1, revokedBy: 'me', revokedAt: at }),
  })
  const asked = ask({ kind: 'channelAccess', channelId: 'c1' }, backend)
  await expect.element(page.getByText('2 picked')).toBeVisible()
  await page.getByRole('option', { name: 'ben' }).click()
  await page.getByRole('option', { name: 'cleo' }).click()
  await button('Save').click()
  await expect.poll(asked).toBeNull()
  await expect.poll(() => backend.called().length).toBe(4)
  expect(backend.inputs().map((input, index) => [backend.called()[index], Object(input).subject])).toEqual([
    ['capability.list', undefined],
    ['capability.grant', 'user:cleo'],
    ['channel.configure', undefined],
    ['capability.revoke', 'user:ben'],
  ])
})

test('whoever closes a channel is let in at first, and warned when they leave themselves out', async () => {
  const onSave = vi.fn()
  const ana = { ...toChatNativeMember(sampleMember('ana')), name: 'Ana' }
  render(
    <ChannelAccessDialog
      {...{ name: 'plans', project: false, serverId: 's1', isPrivate: false, viewers: [], viewerId: 'ana', onSave }}
      people={[ana]}
      onClose={() => {}}
    />,
  )
  await page.getByRole('radio', { name: 'Chosen people' }).click()
  await expect.element(page.getByText('1 picked')).toBeVisible()
  await page.getByRole('option', { name: 'Ana' }).click()
  await expect.element(page.getByText(/^You aren’t picked/)).toBeVisible()
  await page.getByRole('option', { name: 'Ana' }).click()
  await button('Save').click()
  expect(onSave).toHaveBeenCalledWith({ private: true, viewers: ['user:ana'] }, [])
})

test('a server that couldn’t be deleted stays open', async () => {
  const archive = vi.fn((): unknown => sampleServer('s1', { archived: true }))
  archive.mockImplementationOnce(() => refuse('Not yours.'))
  const backend = fakeBackend({ 'server.archive': archive })
  const deleteShore = async () => {
    const asked = ask({ kind: 'deleteServer', serverId: 's1', serverName: 'Shore' }, backend)
    await page.getByRole('textbox').fill('Shore')
    await userEvent.keyboard('{Enter}')
    await expect.poll(asked).toBeNull()
  }
  await deleteShore()
  expect([notices().includes('Not yours.'), isDeletedHere('s1'), navigate.mock.calls]).toEqual([true, false, []])
  await deleteShore()
  expect(navigate).toHaveBeenCalledWith('/')
})

test('whoever leaves a server isn’t asked to leave the next one', async () => {
  const next = { ...server, _id: 's2', name: 'Harbour' }
  servers.set([server, next])
  const leave = vi.fn(() => {
    servers.set([next])
    return { serverId: 's1' }
  })
  const asked = ask({ kind: 'leave', serverId: 's1', serverName: 'Shore' }, fakeBackend({ 'member.leave': leave }))
  await button('Leave server').click()
  await expect.poll(asked).toBeNull()
  expect([leave.mock.calls.length, page.getByRole('alertdialog').query()]).toEqual([1, null])
})

const knowingAna: Parameters<typeof fakeBackend>[0] = {
  'server.mine': () => ({ items: [sampleServer('s1')] }),
  'directChat.mine': () => ({ items: [] }),
  'member.list': () => ({ items: [sampleMember('ana')] }),
  'account.lookupMany': ({ ids }) => (ids as string[]).map(id => sampleAccount(id)),
  'bot.list': () => ({ items: [sampleBot('bot1')] }),
}

test('a bot isn’t put into the chat that somebody has with the other person already', async () => {
  const open = vi.fn((_input: Record<string, unknown>) => sampleChat('d1', ['me', 'ana', 'bot1']))
  const backend = fakeBackend({ ...knowingAna, 'directChat.open': open })
  const asked = ask({ kind: 'newRoom' }, backend)
  await page.getByRole('option', { name: 'ana' }).click()
  await page.getByRole('option', { name: 'Scout' }).click()
  await button('Start chat').click()
  await expect.poll(asked).toBeNull()
  expect(open.mock.calls.map(([{ members }]) => members)).toEqual([
    [
      { id: 'ana', kind: 'person' },
      { id: 'bot1', kind: 'bot' },
    ],
  ])
  expect([backend.called().includes('directChat.addBot'), navigate.mock.calls]).toEqual([false, [['/channels/dms/d1']]])
})

test.each([
  ['a new chat', undefined, 1],
  ['none in which people have written', '2026-11-27T12:05:00.000Z', 0],
])('a name goes to %s', async (_, lastActivityAt, renames) => {
  const chat = { ...sampleChat('d1', ['me', 'ana']), lastActivityAt }
  const rename = vi.fn(({ name }: Record<string, unknown>) => ({ ...chat, name }))
  const backend = fakeBackend({ ...knowingAna, 'directChat.open': () => chat, 'directChat.rename': rename })
  const asked = ask({ kind: 'newRoom' }, backend)
  await page.getByRole('option', { name: 'ana' }).click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Trip')
  await button('Start chat').click()
  await expect.poll(asked).toBeNull()
  expect(rename).toHaveBeenCalledTimes(renames)
})

test('an invite without an end says so, and whatever is chosen anew needs a new link', async () => {
  const make = vi.fn(({ serverId }: Record<string, unknown>) => ({
    code: 'K7P2QX',
    serverId,
    createdBy: 'me',
    createdAt: '2026-11-27T12:05:00.000Z',
    uses: 0,
  }))
  ask({ kind: 'invite', to: { id: 's1', name: 'Shore' } }, fakeBackend({ 'member.makeInvite': make }))
  await page.getByRole('combobox', { name: 'Link ends' }).click()
  await page.getByRole('option', { name: 'No end' }).click()
  await button('Create invite link').click()
  await expect.element(button('Copy')).toHaveFocus()
  expect(make.mock.lastCall?.[0]).toMatchObject({ serverId: 's1', hours: null })
  expect(make.mock.lastCall?.[0]).not.toHaveProperty('maxUses')
  await page.getByRole('combobox', { name: 'Use limit' }).click()
  await page.getByRole('option', { name: '5 uses', exact: true }).click()
  await expect.element(button('Create invite link')).toBeVisible()
})

test('a typed category is made by Enter', async () => {
  const move = vi.fn((_input: Record<string, unknown>) => sampleChannel('c1'))
  ask({ kind: 'channelCategory', channelId: 'c1' }, fakeBackend({ 'channel.move': move }))
  await userEvent.keyboard('Trips{Enter}')
  await expect.poll(() => move.mock.lastCall?.[0]).toMatchObject({ id: 'c1', category: 'Trips' })
})

test('what needed an account goes on once its address is known', async () => {
  const goOn = vi.fn()
  // oxlint-disable-next-line unicorn/no-thenable -- nobody awaits a dialog
  const asked = ask({ kind: 'claim', reason: 'To make a bot', then: goOn }, fakeBackend({ nothing }))
  await userEvent.keyboard('ana@tidepool.example')
  await page.getByRole('textbox', { name: 'Username' }).fill('ana')
  await page.getByLabelText('Password', { exact: true }).fill('secret words')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText("We'll email a code to ana@tidepool.example.")).toBeVisible()
  vi.mocked(session.verifyEmail).mockRejectedValueOnce(new Error('code'))
  await page.getByRole('textbox', { name: 'Code' }).fill(' 123456 ')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('dialog').getByRole('alert')).toHaveTextContent("That code doesn't work.")
  expect(goOn).not.toHaveBeenCalled()
  await userEvent.keyboard('{Enter}')
  await expect.poll(asked).toBeNull()
  expect(goOn).toHaveBeenCalledOnce()
})

test.each([
  [new Error('offline'), "Couldn't make a reset code."],
  [new TypeError('Failed to fetch'), "Couldn't make a reset code. Check your connection, then try again."],
])('a reset code fails with %s: “%s”', async (failure, told) => {
  vi.mocked(session.makeResetCode).mockRejectedValueOnce(failure)
  const asked = ask(
    { kind: 'resetCode', serverId: 's1', serverName: 'Shore', member: { id: 'ana', name: 'Ana' } },
    fakeBackend(),
  )
  await expect.poll(asked).toBeNull()
  expect(notices()).toContain(told)
})

test('a bot’s computer without a chat, which can’t be opened, can be closed', async () => {
  const closeComputer = vi.fn<() => void>()
  const workspace = { me: toChatNativeSelf(sampleAccount('me')), closeComputer } as Partial<WorkspaceState>
  const computer = { id: 'b1', dmId: null }
  const backend = fakeBackend({ 'bot.get': () => sampleBot('b1') })
  renderWith(backend, <BotComputer workspace={workspace as WorkspaceState} computer={computer} />, 'me')
  await userEvent.click(button('Close'))
  await expect.poll(() => closeComputer.mock.calls).toHaveLength(1)
})
