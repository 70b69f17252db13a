import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { sampleAccount, sampleBot, sampleMember, sampleServer } from '#modules/testing/sample-rows.ts'
import { showOpenedItems } from '#src/agent/following/opened-items.ts'
import { render } from '#src/lib/testing/render.tsx'
import { toChatNativeSelf } from '#src/people/looks/chat-person.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import { toChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { toChatNativeMember } from '#src/places/directory/chat-member.ts'
import { toChatNativeServer } from '#src/places/directory/chat-server.ts'
import { MembersList } from './members-list.tsx'
import { botRows, peopleRows } from './people-rows.ts'
import * as peopleExamples from './people.examples.tsx'
import { profileCards } from './profile-cards.tsx'
import { ProjectPeople } from './project-people.tsx'

test('everybody can use them', () => checkExamples(peopleExamples))

test.each([
  [{ prompt: 'Reads the logs' }, undefined, 'staying', 'Reads the logs'],
  [{ prompt: 'You are a coordinator' }, undefined, 'staying', undefined],
  [{ prompt: 'You are helpful', task: 'Counts boats' }, undefined, 'staying', 'Counts boats'],
  [{ prompt: 'Reads the logs', line: 'Here to help' }, undefined, 'staying', 'Here to help'],
  [{ prompt: 'Reads the logs' }, 'replying', 'quick', 'Working'],
  [{ prompt: 'Reads the logs' }, 'error', 'staying', 'Reads the logs'],
] as const)('a bot of %j that is %s is %s, and says %s', (own, mood, kind, note) => {
  const moods = new Map(mood && [['b', mood]])
  const [row] = botRows({ bots: [{ id: 'b', name: 'Scout', ...own }], moods, botCard: () => null })
  expect([row?.kind, row?.note]).toEqual([kind, note])
})

const { members } = peopleExamples
const groups = () =>
  Array.from(document.querySelectorAll('[role=group]'), group => group.querySelector('h3')?.textContent)

test('people and bots stand in groups; that of the bots also while somebody can make one', async () => {
  const offline = members.filter(({ name }) => name === 'Jonas Weber')
  const { rerender } = render(<MembersList members={members} />)
  expect(groups()).toEqual(['Online — 2', 'Bots — 1', 'Working now — 1', 'Offline — 1'])
  rerender(<MembersList members={offline} />)
  expect(groups()).toEqual(['Offline — 1'])
  rerender(<MembersList members={offline} onSetupBot={vi.fn()} />)
  expect(groups()).toEqual(['Bots', 'Offline — 1'])
  await expect.element(page.getByText('No bots yet.')).toBeVisible()
})

test('a row shows the card beside the list, or does what the page wants', async () => {
  const onMember = vi.fn()
  const { rerender } = render(<MembersList members={members} onMember={onMember} />)
  await userEvent.click(page.getByRole('button', { name: 'Jonas Weber' }))
  await expect.poll(() => onMember.mock.calls).toEqual([[expect.objectContaining({ id: 'Jonas Weber' })]])
  page.getByRole('button', { name: 'Mara Lindqvist' }).element().focus()
  await userEvent.keyboard('{Enter}')
  const card = page.getByRole('dialog', { name: 'Mara Lindqvist’s profile' })
  await expect.element(card).toHaveTextContent('Mara’s card')
  const shown = card.element()
  rerender(<MembersList members={members.map(member => ({ ...member, online: false }))} />)
  expect(groups()).toContain('Offline — 3')
  await new Promise(requestAnimationFrame)
  expect(card.element()).toBe(shown)
  showOpenedItems({ member: null })
  await expect.element(card).not.toBeInTheDocument()
  showOpenedItems({ member: 'Mara Lindqvist' })
  await expect.element(card).toHaveTextContent('Mara’s card')
  showOpenedItems({})
})

test('a project shows some faces and the number of the others; whoever adds a bot leaves both lists', async () => {
  const onAddBot = vi.fn()
  const seven = Array.from('abcdefg', name => ({ ...memberLook({ id: name, name }), id: name }))
  const bots = [{ id: 'b1', name: 'Forecast' }]
  render(<ProjectPeople members={seven} yourBots={bots} onAddBot={onAddBot} onSetupBot={vi.fn()} />)
  const people = page.getByRole('button', { name: 'People in this project' })
  await expect.element(people).toHaveTextContent('ABCDE+2')
  await expect.element(people).toHaveAttribute('aria-description', '7 people')
  await userEvent.click(people)
  await userEvent.click(page.getByRole('button', { name: 'Add a bot' }))
  await userEvent.click(page.getByRole('button', { name: 'Forecast' }))
  await expect.poll(() => onAddBot.mock.calls).toEqual([['b1']])
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

const me = toChatNativeSelf(sampleAccount('me'))
const server = {
  ...toChatNativeServer(sampleServer('s1', { ownerId: 'ana' })),
  channels: [],
  can: [],
  members: ['me', 'ana', 'ben'].map(id => toChatNativeMember(sampleMember(id), sampleAccount(id))),
}
const cardsOf = (followed?: string) =>
  profileCards({
    me,
    dm: undefined,
    server,
    people: server.members,
    isBlocked: id => id === 'ben',
    startDm: vi.fn(),
    toggleBlock: vi.fn(),
    follow: { target: followed, start: vi.fn(), stop: vi.fn() },
  })

test.each([
  ['me', [], undefined, []],
  ['ana', ['ana'], undefined, ['Message @ana', 'Follow', 'Block']],
  ['ana', [], undefined, ['Message @ana', 'Block']],
  ['ana', [], 'user:ana', ['Message @ana', 'Stop following', 'Block']],
  ['ben', ['ben'], undefined, ['Unblock']],
  ['gone', [], undefined, []],
])('the card of %s, with %j online and %s followed, offers %j', (id, online, followed, offered) => {
  const { host } = render(cardsOf(followed).personCard({ online }, id))
  expect(Array.from(host.querySelectorAll('button'), ({ textContent }) => textContent)).toEqual(offered)
  if (id === 'gone') expect(host.textContent).toContain('SomeoneNot in this server')
  if (id === 'ana') expect(host.textContent).toContain('Server owner')
})

test('a message has the card of its author; a bot that has left sleeps, and workers have none', () => {
  const card = cardsOf().profile({ bots: [toChatNativeBot(sampleBot('b1'))] })
  const bot = { name: 'Scout', bot: true }
  expect(card({ authorId: '', author: bot })).toBeUndefined()
  expect(card({ authorId: 'w', author: { ...bot, worker: 'thread' } })).toBeUndefined()
  expect(render(card({ authorId: 'b2', author: bot })).host.textContent).toContain('Dismissed from this channel')
  expect(render(card({ authorId: 'ben', author: { name: 'ben' } })).host.textContent).toContain('@ben')
})

test('whoever looks is there, whatever the place says', () => {
  const rows = peopleRows({ me, people: server.members, online: ['ben'], personCard: () => null })
  expect(rows.flatMap(({ id, online }) => (online ? id : []))).toEqual(['me', 'ben'])
})
