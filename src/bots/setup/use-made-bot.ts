import { useEffect, useState } from 'react'
import { botRecords } from '#modules/bot/records.ts'
import type { Bot } from '#modules/bot/data.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import type { SessionItem } from '#src/conversation/session/session-items.ts'
import { isSessionBusy } from '#src/conversation/session/session-state.ts'
import { listBots } from '#src/places/directory/bot-chats.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import { type EditedBot, findMadeBot, type KnownBots, newestBots } from './made-bot.ts'

const NONE: readonly Bot[] = []

/** Watches for the bot that comes of a setup: the session itself never names it. */
export function useMadeBot(items: readonly SessionItem[], edited: EditedBot | undefined) {
  const { client } = useModulesConnection()
  const listed = useRecordsView(botRecords, 'list', { limit: 100 }).data?.items
  const [fresh, setFresh] = useState(NONE)
  /** Nothing until the person has asked for something. */
  const [known, setKnown] = useState<KnownBots>()

  const isBusy = isSessionBusy(items)
  const endedRuns = items.filter(item => (item.kind === 'reply' || item.kind === 'steps') && item.status === 'ended')
  const isWatching = known !== undefined && !isBusy && endedRuns.length > 0
  useEffect(() => {
    if (!isWatching) return undefined
    let isCurrent = true
    const take = (bots: readonly Bot[]) => isCurrent && setFresh(bots)
    listBots(client).then(take, () => {}) // the next run asks again
    return () => {
      isCurrent = false
    }
  }, [client, isWatching, endedRuns.length])

  return {
    isBusy,
    bot: known && !isBusy ? findMadeBot(newestBots(listed ?? NONE, fresh), known, edited) : undefined,
    /** Remembers which bots there are, so that an old one is never taken for the new one. */
    remember: async () => {
      if (known) return
      const bots = await listBots(client).catch((error: unknown) => {
        if (!listed) throw error
        return listed
      })
      setKnown(new Map(bots.map(({ id, updatedAt }) => [id, updatedAt])))
    },
  }
}
