import { beforeEach, expect, test, vi } from 'vitest'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { sampleBot, sampleChat } from '#modules/testing/sample-rows.ts'
import { fakePlaces, ME } from '../testing/fake-places.ts'
import { openRoom } from '../testing/open-room.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))
beforeEach(() => defaultToaster.dismiss())
const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(true)
const focus = (isThere: boolean) => {
  hasFocus.mockReturnValue(isThere)
  window.dispatchEvent(new Event(isThere ? 'focus' : 'blur'))
}

const general = { room: 's1', channelId: 'c1' }
const PLACE = 'channel:c1'

function openGeneral(count: number) {
  const places = fakePlaces()
  places.fill(PLACE, count)
  places.fill('channel:c2', 1)
  const opened = openRoom(places, general)
  const texts = () => opened.room().messages.map(({ text }) => text)
  return { places, texts, ...opened }
}

test('scrolling up reaches the first of 450 messages, and ends there', async () => {
  const { room, texts, places } = openGeneral(450)
  await expect.poll(() => room().loaded).toBe(true)
  expect([texts().length, room().done, room().latest]).toEqual([50, false, true])
  for (const count of [150, 250, 350, 450]) {
    room().loadOlder()
    room().loadOlder()
    await expect.poll(() => texts().length).toBe(count)
  }
  expect([texts()[0], room().done]).toEqual(['Message 1', true])
  const reads = places.calls('message.list').length
  room().loadOlder()
  expect(places.calls('message.list').length).toBe(reads)
})

test('a change shows in older messages too, and new ones push none of them away', async () => {
  const { room, texts, places } = openGeneral(120)
  await expect.poll(() => room().loaded).toBe(true)
  room().loadOlder()
  await expect.poll(() => room().done).toBe(true)
  const first = () => room().messages[0]

  await room().react('m1', '👍')
  await expect.poll(() => first()?.reactions).toMatchObject([{ emoji: '👍', mine: true }])
  places.say(PLACE, 'News')
  await expect.poll(() => texts().at(-1)).toBe('News')
  expect([texts().length, first()?.live, room().messages.at(-1)?.live]).toEqual([121, undefined, true])

  // “Undo changes” takes a bot's answer away.
  for (const takeAway of [room().remove, room().undo]) {
    await takeAway('m1')
    await expect.poll(() => texts()[0]).toBe('Message 2')
    const [notice] = defaultToaster.toasts()
    expect(notice?.title).toBe('Message deleted')
    notice?.action?.onAction?.(new MouseEvent('click'), { source: 'mouse' })
    await expect.poll(() => texts()[0]).toBe('Message 1')
    if (notice) defaultToaster.dismiss(notice.id)
  }
})

test('a reaction shows before the answer, and goes when it is refused', async () => {
  const { room, places } = openGeneral(1)
  await expect.poll(() => room().loaded).toBe(true)
  const answer = Promise.withResolvers<unknown>()
  places.backend.answers['message.react'] = () => answer.promise
  const reacted = expect(room().react('m1', '👍')).rejects.toThrow('No')
  await expect.poll(() => room().messages[0]?.reactions).toMatchObject([{ emoji: '👍', mine: true }])
  answer.reject(new Error('No'))
  await reacted
  await expect.poll(() => room().messages[0]?.reactions).toEqual([])
})

test('a jump shows the history around a message, however far back, and leads to the present again', async () => {
  const { room, texts, places } = openGeneral(2500)
  await expect.poll(() => room().loaded).toBe(true)
  const target = places.messages(PLACE)[99]
  const jump = (exact = true) => room().jump('c1', target?.id ?? '', Date.parse(target?.at ?? ''), exact)
  jump()
  await expect.poll(() => room().latest, { timeout: 5000 }).toBe(false)
  expect([texts()[0], texts().at(-1), room().done]).toEqual(['Message 90', 'Message 139', false])
  const n = room().focus?.n ?? 0

  jump(false)
  await expect.poll(() => room().focus?.n).toBe(n + 1)
  room().loadNewer?.()
  room().loadOlder()
  await expect.poll(() => [texts()[0], texts().at(-1)]).toEqual(['Message 40', 'Message 189'])
  // What is written now stands among the newest messages.
  await room().send({ text: 'Here I am' })
  await expect.poll(() => [room().latest, texts().at(-1)]).toEqual([true, 'Here I am'])
  expect(room().jumpToPresent).toBeUndefined()
  await expect.poll(() => places.messages(PLACE).length).toBe(2501)
})

test('who has jumped to one of the newest messages isn’t brought there again on coming back', async () => {
  const { room, show, places } = openGeneral(120)
  await expect.poll(() => room().loaded).toBe(true)
  const target = places.messages(PLACE)[100]
  room().jump('c1', target?.id ?? '', Date.parse(target?.at ?? ''), true)
  show({ room: 's1', channelId: 'c2' })
  await expect.poll(() => room().messages.length).toBe(1)
  show(general)
  await expect.poll(() => room().messages.at(-1)?.text).toBe('Message 120')
  await expect.poll(() => room().focus).toBeUndefined()
})

test('an exact jump to a message that is gone says so once', async () => {
  const { room, texts } = openGeneral(10)
  await expect.poll(() => room().loaded).toBe(true)
  room().jump('c1', 'gone', Date.now() - 300_000, true)
  await expect.poll(() => defaultToaster.toasts().map(({ title }) => title)).toEqual(['Source unavailable'])
  await expect.poll(() => [texts().length, room().focus]).toEqual([10, undefined])
})

test('a jump finds what was said since the place was last open, however late that comes', async () => {
  const { room, texts, places, show } = openGeneral(3)
  await expect.poll(() => texts().length).toBe(3)
  show({ ...general, channelId: 'c2' })
  await expect.poll(() => texts().length).toBe(1)
  const { id, at } = places.say(PLACE, 'News')
  const { answers } = places.backend
  const list = answers['message.list']
  answers['message.list'] = input => new Promise(resolve => setTimeout(() => resolve(list?.(input)), 100))
  show(general)
  await expect.poll(() => texts().length).toBe(3)
  room().jump('c1', id, Date.parse(at), true)
  await expect.poll(() => texts().at(-1)).toBe('News')
  expect(defaultToaster.toasts()).toEqual([])
})

test('a written message stands in the list at once, and keeps its row when it is stored', async () => {
  const { room, places } = openGeneral(3)
  await expect.poll(() => room().loaded).toBe(true)
  for (const text of ['ok', 'ok']) void room().send({ text })
  await expect.poll(() => room().messages.length).toBe(5)
  const keys = () =>
    room()
      .messages.slice(3)
      .map(({ id, sentKey }) => sentKey ?? id)
  const before = keys()
  await expect.poll(() => room().messages.filter(({ outgoing }) => outgoing)).toEqual([])
  expect(keys()).toEqual(before)
  expect(places.messages(PLACE).slice(3)).toMatchObject([{ text: 'ok' }, { text: 'ok' }])
})

test('a catch-up stays where it was asked for', async () => {
  const { room, show, places } = openGeneral(3)
  await expect.poll(() => room().loaded).toBe(true)
  await room().send({ text: '/catchup' })
  await expect.poll(() => room().catchUp?.text).toBe('3 recent messages summarized.')

  const answer = places.backend.answers['message.list']
  const late = Promise.withResolvers<void>()
  places.backend.answers['message.list'] = async input => {
    if (input.limit === 50 && input.placeId === PLACE) await late.promise
    return answer?.(input)
  }
  const asked = room().send({ text: '/catch up' })
  await expect.poll(() => room().catchUp?.text).toBeNull()
  show({ room: 's1', channelId: 'c2' })
  late.resolve()
  await asked
  await expect.poll(() => room().catchUp).toBeUndefined()
  show(general)
  await expect.poll(() => room().messages.length).toBe(3)
  expect(room().catchUp).toBeUndefined()
  expect(places.calls('message.send')).toEqual([])
})

test('what somebody looks at is read, until they mark it unread', async () => {
  const { room, show, places } = openGeneral(3)
  await expect.poll(() => room().loaded).toBe(true)
  places.say(PLACE, 'News')
  await expect.poll(() => places.calls('readState.markRead').length).toBeGreaterThan(0)
  await expect.poll(() => places.unreadIn(PLACE)).toBe(0)

  await room().markUnread('m2')
  await expect.poll(() => room().unread).toEqual(['c1'])
  places.say(PLACE, 'More')
  await expect.poll(() => room().messages.at(-1)?.text).toBe('More')
  expect(places.unreadIn(PLACE)).toBeGreaterThan(0)

  show({ room: 's1', channelId: 'c2' })
  show({ ...general, hidden: true })
  await expect.poll(() => room().messages.length).toBe(5)
  expect(places.unreadIn(PLACE)).toBeGreaterThan(0)
  show(general)
  await expect.poll(() => places.unreadIn(PLACE)).toBe(0)
})

test('what came while nobody looked is read once somebody looks, and no more than they see', async () => {
  const { room, places } = openGeneral(3)
  await expect.poll(() => room().loaded).toBe(true)
  focus(false)
  const { at } = places.say(PLACE, 'News')
  await expect.poll(() => room().unread).toEqual(['c1'])
  expect(places.calls('readState.markRead')).toEqual([])
  focus(true)
  await expect.poll(() => places.calls('readState.markRead')).toMatchObject([{ placeId: PLACE, through: at }])
})

test('a bot’s answer is read by who looks on until it is there', async () => {
  const { room, places } = openGeneral(3)
  await expect.poll(() => room().loaded).toBe(true)
  const reply = { parts: [], for: ME, for_id: ME, beat: Date.now() }
  const { id } = places.say(PLACE, '', { by: 'scout', kind: 'bot', data: { ...reply, status: 'streaming' } })
  await expect.poll(() => room().messages.at(-1)?.id).toBe(id)
  await new Promise(resolve => setTimeout(resolve, 50))
  places.edit(id, { text: 'Done', data: { ...reply, status: 'done' } })
  await expect.poll(() => room().messages.at(-1)?.text).toBe('Done')
  await new Promise(resolve => setTimeout(resolve, 50))
  places.tellNews(PLACE)
  await expect.poll(() => places.unreadIn(PLACE)).toBe(0)
})

test('a place that is marked unread in another window stays so until somebody looks anew', async () => {
  const { room, places } = openGeneral(3)
  await expect.poll(() => room().loaded).toBe(true)
  await new Promise(resolve => setTimeout(resolve, 1000))
  void places.backend.answers['readState.markUnread']?.({ placeId: PLACE, messageId: 'm2' })
  await expect.poll(() => room().unread).toEqual(['c1'])
  places.say(PLACE, 'More')
  await expect.poll(() => room().messages.at(-1)?.text).toBe('More')
  expect(places.unreadIn(PLACE)).toBe(3)
  focus(false)
  await new Promise(resolve => setTimeout(resolve, 50))
  focus(true)
  await expect.poll(() => places.unreadIn(PLACE)).toBe(0)
})

test('an answer shows what it answers, however far back, and says when that was deleted', async () => {
  const { room, places } = openGeneral(120)
  for (const replyTo of ['m1', 'm2']) places.say(PLACE, 'Yes', { replyTo })
  places.backend.answers['message.remove']?.({ id: 'm2' })
  const answered = () => room().messages.flatMap(({ reply_to }) => reply_to ?? [])
  await expect.poll(answered).toMatchObject([{ text: 'Message 1' }, { id: 'm2', gone: true }])
  await room().remove('m1')
  await expect.poll(answered).toMatchObject([{ gone: true }, { gone: true }])
})

test('a reaction of somebody else outlasts the late answer to one’s own', async () => {
  const { room, places } = openGeneral(1)
  await expect.poll(() => room().loaded).toBe(true)
  const late = Promise.withResolvers<void>()
  const react = places.backend.answers['message.react']
  places.backend.answers['message.react'] = async input => {
    const answer = react?.(input)
    await late.promise
    return answer
  }
  const reacted = room().react('m1', '👍')
  places.react('m1', '👍', 'ana')
  const shown = () => room().messages[0]?.reactions
  await expect.poll(shown).toMatchObject([{ count: 2 }])
  late.resolve()
  await reacted
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(shown()).toMatchObject([{ count: 2, mine: true }])
})

test('a bot that has just been made or dismissed is known to be', async () => {
  const { room, places } = openGeneral(1)
  await expect.poll(() => room().loaded).toBe(true)
  places.backend.answers['bot.listInPlace'] = () => ({ items: [sampleBot('bot1', { placeId: PLACE })] })
  places.backend.publish('servers:s1:members', 'joined', { serverId: 's1', memberId: 'bot1' })
  await expect.poll(() => room().bots.map(({ id }) => id)).toEqual(['bot1'])
  places.backend.answers['bot.listInPlace'] = () => ({ items: [] })
  places.backend.publish(`members:${ME}:bots`, 'removed', { id: 'bot1', makerId: ME })
  await expect.poll(() => room().bots).toEqual([])
})

test('others know what a bot of their chat is for now, and that it has gone', async () => {
  const places = fakePlaces()
  places.fill('dm:d1', 1)
  let items = [sampleBot('bot1', { makerId: 'ana' })]
  places.backend.answers['bot.listInPlace'] = () => ({ items })
  const { room } = openRoom(places, { room: 'dm:d1', channelId: 'd1' })
  await expect.poll(() => room().bots.map(({ prompt }) => prompt)).toEqual(['Looks around'])
  items = [sampleBot('bot1', { makerId: 'ana', job: 'Counts boats' })]
  places.backend.publish(`accounts:${ME}`, 'acquaintanceChanged', { id: 'bot1' })
  await expect.poll(() => room().bots.map(({ prompt }) => prompt)).toEqual(['Counts boats'])

  const change = (...others: string[]) =>
    places.backend.publish('direct-chats:d1', 'changed', sampleChat('d1', [ME, 'ana', ...others]))
  items = []
  change('bot1')
  await expect.poll(() => room().bots).toEqual([])
  const reads = places.calls('bot.listInPlace').length
  change('bot1') // by a message
  items = [sampleBot('bot2', { makerId: 'ana' })]
  change('bot2')
  await expect.poll(() => room().bots.map(({ id }) => id)).toEqual(['bot2'])
  expect(places.calls('bot.listInPlace')).toHaveLength(reads + 1)
})

test('files go out at once, and a repeated try after a lost answer makes no second message', async () => {
  const { room, places } = openGeneral(1)
  await expect.poll(() => room().loaded).toBe(true)
  const answer = places.backend.answers['message.send']
  places.backend.answers['message.send'] = input => {
    answer?.(input)
    if (answer) places.backend.answers['message.send'] = answer
    throw new TypeError('Failed to fetch')
  }
  const sent = { text: '/brief', files: [{ key: 'k1/notes/may.pdf', width: 3 }] }
  await expect(room().send(sent)).rejects.toThrow()
  await room().send(sent)
  const stored = places.messages(PLACE).filter(({ author }) => author.id === ME)
  expect(stored).toMatchObject([{ text: '/brief', attachments: [{ key: 'k1', name: 'notes/may.pdf', width: 3 }] }])
})
