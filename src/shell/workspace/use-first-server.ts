import { useState } from 'react'
import { useRouter } from '@tanstack/react-router'
import { failureMessage, toastFailure } from '#src/backend/backend.ts'
import { awaitPlace } from '#src/host/arrival.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { shownName, type ChatNativePerson } from '#src/people/looks/chat-person.ts'
import { useDialogActions } from '../dialogs/dialog-actions.ts'
import type { RunJoin } from '../signing-in/use-join-blockers.tsx'
import type { FirstServer } from './workspace-state.ts'

/** The first server of somebody who has none: their own, or the one that an invite leads to. */
export function useFirstServer(me: ChatNativePerson | undefined, runJoin: RunJoin) {
  const router = useRouter()
  const { createServer, joinServer } = useDialogActions()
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
    const creating = toastFailure(createServer(name), "Couldn't create the server.")
    awaitPlace(creating)
    const { answer: made, isHere } = await waitHere(creating)
    if (made && isHere) await open(made.id)
    setFirstServer({})
  }
  async function joinFirstServer(code: string) {
    if (firstServer.busy) return
    setFirstServer({ busy: 'join' })
    // What a server asks of newcomers is no step away, so only the address counts.
    const { pathname } = router.latestLocation
    try {
      const joined = await runJoin(acceptRules => joinServer(code, acceptRules))
      if (joined && router.latestLocation.pathname === pathname) await open(joined.serverId)
      setFirstServer({})
    } catch (error) {
      setFirstServer({ error: failureMessage(error, "This invite doesn't work.") })
    }
  }
  return { firstServer, startFirstServer, joinFirstServer }
}
