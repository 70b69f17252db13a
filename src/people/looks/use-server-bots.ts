import { useMemo } from 'react'
import type { Bot } from '#modules/bot/data.ts'
import { botRecords } from '#modules/bot/records.ts'
import type { Member } from '#modules/member/data.ts'
import { memberRecords } from '#modules/member/records.ts'
import { serverPlaceId } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'

type ServerBots = {
  /** Nothing before one of the lists of bots is there. */
  readonly bots?: readonly Bot[]
  readonly botNames: ReadonlyMap<string, string>
  readonly ready: boolean
  readonly refetch: () => Promise<void>
}

/** The bots of a server and of further places, which may be named by their bare ids. */
export function useServerBots(serverId: string, placeIds: readonly string[]): ServerBots {
  const placeId = serverPlaceId(serverId)
  const here = useNativeView(botRecords, 'listInPlace', { placeId, limit: 100 })
  const own = useNativeView(botRecords, 'list', { limit: 100 })
  const members = useNativeView(memberRecords, 'list', { serverId, limit: 100 })

  const places = [placeId, serverId, ...placeIds].join('\0')
  const found = useMemo(
    () => serverBots(here.data?.items, own.data?.items, members.data?.items ?? [], new Set(places.split('\0'))),
    [here.data, own.data, members.data, places],
  )
  const refetch = async () => {
    await Promise.all([here.refresh(), own.refresh()])
  }
  return { ...found, refetch }
}

export function serverBots(
  here: readonly Bot[] | undefined,
  own: readonly Bot[] | undefined,
  members: readonly Member[],
  places: ReadonlySet<string>,
): Omit<ServerBots, 'refetch'> {
  const botMembers = members.filter(({ kind }) => kind === 'bot')
  const botNames = new Map(botMembers.map(({ memberId, name }) => [memberId, name ?? memberId]))
  const isMember = ({ id }: Bot) => botMembers.some(({ memberId }) => memberId === id)
  const belongs = (bot: Bot) => [bot.placeId, ...bot.alsoIn].some(id => places.has(id)) || isMember(bot)

  const bots = new Map((here ?? []).map(bot => [bot.id, bot]))
  for (const bot of own ?? []) if (!bots.has(bot.id) && belongs(bot)) bots.set(bot.id, bot)
  for (const { id, name } of [...(own ?? []), ...bots.values()]) botNames.set(id, name)
  const ready = here !== undefined || own !== undefined
  return { ...(ready && { bots: [...bots.values()] }), botNames, ready }
}
