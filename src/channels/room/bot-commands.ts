import type { ModuleClient } from '#frontend/live/module-client.ts'
import { bot } from '#modules/bot/contract.ts'
import { callContract, message } from '#src/backend/backend.ts'
import { parseBotCommand, splitBotName } from '#src/lib/parse-bot-command.ts'
import { openBotChat } from '#src/places/directory/bot-chats.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { underFreeName } from '#src/places/directory/free-bot-name.ts'
import { placeLocalId, toPlaceId } from '#src/places/directory/place-id.ts'
import { errorCode } from '#src/records/record-errors.ts'

const DISMISS = /^\s*\/bot\s+dismiss\s+(\S+)\s*$/i
const PAUSE = /^\s*\/bot\s+(pause|resume)\s+(\S+)\s*$/i

/** Dismisses, pauses or resumes one of the place's bots. Whatever else the text asks is for the backend, as a message. */
export async function runBotCommand(
  client: ModuleClient,
  channelId: string,
  room: string,
  text: string,
  bots: readonly ChatNativeBot[],
): Promise<void> {
  const placeId = toPlaceId(channelId, room)
  const dismissed = DISMISS.exec(text)?.[1]
  if (dismissed !== undefined) {
    const found = botNamed(dismissed, bots)
    if (!found) throw new Error(`No bot called ${dismissed} is in this chat.`)
    return dismissBot(client, placeId, found)
  }
  const [, verb, name = ''] = PAUSE.exec(text) ?? []
  const found = verb && botNamed(name, bots)
  if (found) await callContract(client, bot, 'pause', { id: found.id, paused: verb.toLowerCase() === 'pause' })
  else await callContract(client, message, 'send', { placeId, text })
}

/** Takes a bot out of a place. One that is at home there ends. */
export async function dismissBot(client: ModuleClient, placeId: string, { id, home }: ChatNativeBot): Promise<void> {
  try {
    if (home !== placeLocalId(placeId)) {
      await callContract(client, bot, 'leave', { id, placeId })
      return
    }
  } catch (error) {
    if (errorCode(error) !== 'HOME_PLACE') throw error
  }
  await callContract(client, bot, 'remove', { id })
}

/** Makes a bot for a chat from a text such as `/bot Scout: look for news`, and opens its own chat with the person. */
export async function createHelperBot(client: ModuleClient, channelId: string, text: string, room: string) {
  const { name, job } = splitBotName(parseBotCommand(text)?.job ?? '')
  const create = (fields: { readonly name: string; readonly job: string }) =>
    callContract(client, bot, 'create', { ...fields, placeId: toPlaceId(channelId, room) })
  const { id } = await (name === undefined
    ? underFreeName('Helper', free => create({ name: free, job: job || 'Help out in this chat' }))
    : create({ name, job }))
  return { dmId: await openBotChat(client, id) }
}

const botNamed = (name: string, bots: readonly ChatNativeBot[]) =>
  bots.find(other => other.name.toLowerCase() === name.toLowerCase())
