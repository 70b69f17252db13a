import { useCallback, useRef, useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { botRecords } from '#modules/bot/records.ts'
import { triggerRecords } from '#modules/trigger/records.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useServerBots } from '#src/people/looks/use-server-bots.ts'
import { openBotChat } from '#src/places/directory/bot-chats.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { addWatchBot } from './add-watch-bot.ts'
import { type HelperRole, pickHelperBot } from './pick-helper-bot.ts'

/** A server's bot for a role: who it is, how to add one where none is, and how to talk with it. */
export function useWatchBot(role: HelperRole, serverId: string, projectIds: readonly string[]) {
  const { bots, botNames, ready, refetch } = useServerBots(serverId, projectIds)
  const { client } = useModulesConnection()
  const { commands: botCommands } = useRecords(botRecords)
  const { commands: triggerCommands } = useRecords(triggerRecords)
  const [adding, setAdding] = useState(false)
  const isRunning = useRef(false)

  const nameOf = useCallback((id: string) => botNames.get(id) ?? id, [botNames])
  const add = async () => {
    if (isRunning.current) return
    isRunning.current = true
    setAdding(true)
    const surroundings = { serverId, projectIds, botCommands, triggerCommands, refetch, toaster: defaultToaster }
    await addWatchBot(role, surroundings)
    isRunning.current = false
    setAdding(false)
  }
  /** Answers the chat's id, or nothing after telling that it could not be opened. */
  const openChat = async ({ id, name }: { readonly id: string; readonly name: string }) => {
    try {
      return await openBotChat(client, id)
    } catch {
      defaultToaster.error(`Couldn’t open sidechat with ${name}.`)
      return undefined
    }
  }
  return {
    /** The preferred one, if it is awake. */
    botFor: (preferredId?: string) => pickHelperBot(bots, role, preferredId),
    nameOf,
    canAdd: ready && !pickHelperBot(bots, role),
    adding,
    add,
    openChat,
  }
}
