import { expect, test } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { sampleBot, sampleChat } from '#modules/testing/sample-rows.ts'
import { toChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { fakePlaces } from '../testing/fake-places.ts'
import { createHelperBot, runBotCommand } from './bot-commands.ts'
import { parseBotCommand } from '#src/lib/parse-bot-command.ts'

const scout = sampleBot('bot1', { name: 'Scout', placeId: 'channel:c1', alsoIn: ['channel:c2'] })
const refused = (code: string) => () => {
  throw new RpcError(code, code, 409)
}

test.each([
  ['/bot dismiss SCOUT', 'c1', ['bot.remove', { id: 'bot1' }]],
  ['/bot dismiss scout', 'c2', ['bot.leave', { id: 'bot1', placeId: 'channel:c2' }]],
  ['/bot pause scout', 'c2', ['bot.pause', { id: 'bot1', paused: true }]],
  ['/bot resume scout', 'c2', ['bot.pause', { id: 'bot1', paused: false }]],
  ['/bot pause nobody', 'c2', ['message.send', { placeId: 'channel:c2', text: '/bot pause nobody' }]],
])('%s in %s', async (text, channelId, [command, input]) => {
  const { backend } = fakePlaces()
  backend.answers['bot.remove'] = ({ id }) => ({ id, makerId: 'me', removedAt: scout.createdAt })
  backend.answers['bot.leave'] = backend.answers['bot.pause'] = () => scout
  await runBotCommand(backend.client, channelId, 's1', text, [toChatNativeBot(scout)])
  expect(backend.called()).toEqual([command])
  expect(backend.inputs()[0]).toMatchObject(input as object)
})

test('a bot that can’t leave its home ends, and a name that nobody has is told', async () => {
  const { backend } = fakePlaces()
  backend.answers['bot.remove'] = ({ id }) => ({ id, makerId: 'me', removedAt: scout.createdAt })
  backend.answers['bot.leave'] = refused('HOME_PLACE')
  const run = (text: string) => runBotCommand(backend.client, 'c2', 's1', text, [toChatNativeBot(scout)])
  await run('/bot dismiss scout')
  expect(backend.called()).toEqual(['bot.leave', 'bot.remove'])
  await expect(run('/bot dismiss Ada')).rejects.toThrow('No bot called Ada is in this chat.')
})

test.each([
  ['/meet Ada: count the boats', { name: 'Ada', job: 'count the boats' }],
  ['/bot fast --model fable/mini count the boats', { name: 'Helper', job: 'count the boats' }],
  ['/meet', { name: 'Helper', job: 'Help out in this chat' }],
])('%s makes a bot and opens a chat with it', async (text, made) => {
  const { backend } = fakePlaces()
  backend.answers['bot.create'] = () => scout
  backend.answers['directChat.open'] = () => sampleChat('d7', ['me', 'bot1'])
  expect(await createHelperBot(backend.client, 'd1', text, 'dm:d1')).toEqual({ dmId: 'd7' })
  expect(backend.inputs()[0]).toMatchObject({ ...made, placeId: 'dm:d1' })
})

test('a second helper gets a number', async () => {
  const { backend, calls } = fakePlaces()
  backend.answers['bot.create'] = ({ name }) => (name === 'Helper-3' ? scout : refused('NAME_TAKEN')())
  backend.answers['directChat.open'] = () => sampleChat('d7', ['me', 'bot1'])
  await createHelperBot(backend.client, 'd1', '/bot count boats', 'dm:d1')
  expect(calls('bot.create').map(({ name }) => name)).toEqual(['Helper', 'Helper-2', 'Helper-3'])
  await expect(createHelperBot(backend.client, 'd1', '/bot Ada: count', 'dm:d1')).rejects.toThrow('NAME_TAKEN')
})

test.each([
  ['/bot', { job: '' }],
  ['  /BOT expert --model a --ttl 5m Keep watch', { job: 'Keep watch', pace: 'expert', model: 'a' }],
  ['/bot --model default Keep watch', { job: 'Keep watch' }],
  ['/bot --model a --model b Keep watch', undefined],
  ['/bot --fast Keep watch', undefined],
  ['/bot remember that', undefined],
  ['/bot pause Scout', undefined],
  ['/bother me', undefined],
])('%s', (text, command) => expect(parseBotCommand(text)).toEqual(command))
