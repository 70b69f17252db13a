import type { ModuleClient } from '#frontend/live/module-client.ts'
import { bot } from '#modules/bot/contract.ts'
import type { Bot } from '#modules/bot/data.ts'
import { callContract, message } from '#src/backend/backend.ts'
import { openBotChat } from '#src/places/directory/bot-chats.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { placeLocalId, toPlaceId } from '#src/places/directory/place-id.ts'
import { errorCode } from '#src/records/record-errors.ts'
import { parseBotCommand } from './parse-bot-command.ts'

const DISMISS = /^\s*\/bot\s+dismiss\s+(\S+)\s*$/i
const PAUSE = /^\s*\/bot\s+(pause|resume)\s+(\S+)\s*$/i
const REQUEST = /^([\p{L}\d][\p{L}\d_-]{0,19}):\s*([^]+)$/u

/** The name of a bot that was given none, and the most that are tried when others have it. */
const DEFAULT_NAME = 'Helper'
const MAX_HELPERS = 50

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

/** Makes a bot for a chat, from a text such as `/bot Scout: look for news`, and opens a chat with it. */
export async function createHelperBot(client: ModuleClient, channelId: string, text: string, room: string) {
  const wanted = parseBotCommand(text)?.job ?? ''
  const [, name, job = ''] = REQUEST.exec(wanted) ?? []
  const placeId = toPlaceId(channelId, room)
  const { id } = await (name === undefined
    ? createUnnamed(client, wanted || 'Help out in this chat', placeId)
    : callContract(client, bot, 'create', { name, job, placeId }))
  return { dmId: await openBotChat(client, id) }
}

async function createUnnamed(client: ModuleClient, job: string, placeId: string): Promise<Bot> {
  for (let number = 1; ; number++) {
    const name = number === 1 ? DEFAULT_NAME : `${DEFAULT_NAME}-${number}`
    try {
      return await callContract(client, bot, 'create', { name, job, placeId })
    } catch (error) {
      if (errorCode(error) !== 'NAME_TAKEN' || number === MAX_HELPERS) throw error
    }
  }
}

const botNamed = (name: string, bots: readonly ChatNativeBot[]) =>
  bots.find(other => other.name.toLowerCase() === name.toLowerCase())
