import type { ModuleClient } from '#frontend/live/module-client.ts'
import { wholeList } from '#frontend/live/whole-list.ts'
import { bot } from '#modules/bot/contract.ts'
import type { Bot } from '#modules/bot/data.ts'
import { callContract, directChat } from '#src/backend/backend.ts'

/** Opens the signed-in person's chat with a bot, or finds it. Answers the chat's id. */
export async function openBotChat(client: ModuleClient, botId: string): Promise<string> {
  const { id } = await callContract(client, directChat, 'open', { members: [{ id: botId, kind: 'bot' }] })
  return id
}

/** The signed-in person's own bots. */
export async function listBots(client: ModuleClient): Promise<readonly Bot[]> {
  const { items } = await wholeList(cursor => callContract(client, bot, 'list', { limit: 100, cursor }))
  return items
}
