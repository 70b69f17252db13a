import { useState } from 'react'
import { useRouter } from '@tanstack/react-router'
import { randomId } from '#core/random-id.ts'
import { failureMessage, toastFailure } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { memberRecords } from '#modules/member/records.ts'
import { serverRecords } from '#modules/server/records.ts'
import { shownName, type ChatNativePerson } from '#src/people/looks/chat-person.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { RunJoin } from '../signing-in/use-join-blockers.tsx'
import type { FirstServer } from './workspace-state.ts'

/** The first server of somebody who has none: their own, or the one that an invite leads to. */
export function useFirstServer(me: ChatNativePerson | undefined, runJoin: RunJoin) {
  const router = useRouter()
  const servers = useRecords(serverRecords).commands
  const members = useRecords(memberRecords).commands
  const [firstServer, setFirstServer] = useState<FirstServer>({})

  async function open(serverId: string) {
    await router.options.context.warmServer(serverId)
    await router.navigate({ to: '/channels/$sid', params: { sid: serverId } })
  }
  // Answered at once or not at all: somebody waits for the server on the screen.
  async function startFirstServer() {
    if (firstServer.busy) return
    setFirstServer({ busy: 'start' })
    const name = me ? `${shownName(me)}'s server` : 'My server'
    const creating = settleCommand(servers.create({ name, clientKey: randomId() }, { direct: true }))
    const { answer: made, isHere } = await waitHere(toastFailure(creating, "Couldn't create the server."))
    if (made && isHere) await open(made.id)
    setFirstServer({})
  }
  async function joinFirstServer(code: string) {
    if (firstServer.busy) return
    setFirstServer({ busy: 'join' })
    // What a server asks of newcomers is no step away, so only the address counts.
    const { pathname } = router.latestLocation
    try {
      const joined = await runJoin(acceptRules =>
        settleCommand(members.acceptInvite({ code, ...(acceptRules && { acceptRules }) }, { direct: true })),
      )
      if (joined && router.latestLocation.pathname === pathname) await open(joined.serverId)
      setFirstServer({})
    } catch (error) {
      setFirstServer({ error: failureMessage(error, "This invite doesn't work.") })
    }
  }
  return { firstServer, startFirstServer, joinFirstServer }
}
