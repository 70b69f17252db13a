import { useRouter } from '@tanstack/react-router'
import { toastFailure } from '#src/backend/backend.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { type Joined, useJoinBlockers } from '../signing-in/use-join-blockers.tsx'

/** Joins a server and goes there, unless the person has left the screen by then. */
export function useJoin(serverName?: string) {
  const router = useRouter()
  const { run, element: blocker } = useJoinBlockers(serverName)
  const [isJoining, join] = useBusy(async (attempt: (acceptRules?: boolean) => Promise<Joined>) => {
    // What a server asks of newcomers is no step away, so only the address counts.
    const { pathname } = router.latestLocation
    const joined = await run(attempt).catch((failure: unknown) =>
      // Only the failure: the join itself may wait for the person, and an agent's step waits for what it hears of.
      toastFailure<Joined>(Promise.reject(failure), "Couldn't join the server."),
    )
    if (joined && router.latestLocation.pathname === pathname)
      await router.navigate({ to: '/channels/$sid', params: { sid: joined.serverId } })
  })
  const leave = () => void router.navigate({ to: '/', replace: true })
  return { isJoining, join, leave, blocker }
}
