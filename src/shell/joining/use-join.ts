import { useRef } from 'react'
import { useRouter } from '@tanstack/react-router'
import { toastFailure } from '#src/backend/backend.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { useMountEffect } from '#src/lib/use-effects.ts'
import { useJoinBlockers } from '../signing-in/use-join-blockers.tsx'

type Joined = { readonly serverId: string }

/** Joins a server and goes there, unless the person has left the screen by then. */
export function useJoin(serverName?: string) {
  const router = useRouter()
  const { run, element: blocker } = useJoinBlockers(serverName)
  const isHere = useRef(false)
  useMountEffect(() => {
    isHere.current = true
    return () => void (isHere.current = false)
  })
  const [isJoining, join] = useBusy(async (attempt: (acceptRules?: boolean) => Promise<Joined>) => {
    const joined = await toastFailure(run(attempt), "Couldn't join the server.")
    if (joined && isHere.current) await router.navigate({ to: '/channels/$sid', params: { sid: joined.serverId } })
  })
  const leave = () => {
    isHere.current = false
    void router.navigate({ to: '/', replace: true })
  }
  return { isJoining, join, leave, blocker }
}
