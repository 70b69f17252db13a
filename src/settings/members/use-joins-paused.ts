import { useState } from 'react'
import type { CommandOutput } from '#core/command-types.ts'
import type { member } from '#modules/member/contract.ts'
import { JoinsPaused } from '#modules/member/data.ts'
import { readStored, store } from '#src/lib/stored-text.ts'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'
import { type PauseHours, useMemberCommands } from './use-member-commands.ts'

type Paused = CommandOutput<typeof member, 'pauseJoins'>

const keyOf = (serverId: string) => `joins-paused:${serverId}`

/**
 * Until when nobody new may join a server, in milliseconds. No record tells, so this computer keeps what the backend
 * answered or said last, to those who manage its invites.
 */
export function useJoinsPaused(serverId: string, managesInvites: boolean) {
  const { pauseJoins } = useMemberCommands(serverId)
  const [heard, setHeard] = useState<Paused>()
  const take = (paused: Paused) => {
    store(keyOf(paused.serverId), paused.pausedUntil ?? '')
    setHeard(paused)
  }
  useTopicNews(managesInvites ? [`servers:${serverId}:invites`] : [], ['joinsPaused'], payload => {
    const paused = JoinsPaused.safeParse(payload)
    if (paused.success) take(paused.data)
  })
  const until = heard?.serverId === serverId ? heard.pausedUntil : readStored(keyOf(serverId))
  const pausedUntil = Date.parse(until ?? '')
  return {
    pausedUntil: Number.isNaN(pausedUntil) ? undefined : pausedUntil,
    pause: async (hours: PauseHours) => {
      const paused = await pauseJoins(hours)
      if (paused) take(paused)
    },
  }
}
