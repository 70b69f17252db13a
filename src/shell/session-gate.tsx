import { useEffect, useState, type ReactNode } from 'react'
import { startGuest, useHydrating, useKeepTrying, useSignedOut } from '#src/backend/backend.ts'
import { HostCommandListener } from '#src/host/host-command-listener.tsx'
import { ModulesLive } from '#src/backend/modules/modules-live.tsx'
import { LoadingScreen } from '#design/states/loading-screen.tsx'
import { SessionWaitScreen } from '#design/states/session-wait-screen.tsx'

/** Shows the screens to whoever is signed in. Everybody else becomes a guest. */
export function SessionGate({ children }: { readonly children: ReactNode }) {
  const isSignedOut = useSignedOut()
  const isHydrating = useHydrating()
  return (
    <>
      <HostCommandListener />
      {isSignedOut === undefined && !isHydrating && <SessionWaitScreen />}
      {isSignedOut === true && <GuestStart />}
      {isSignedOut === false && <ModulesLive>{children}</ModulesLive>}
    </>
  )
}

function GuestStart() {
  const [hasFailed, setFailed] = useState(false)
  // Whoever is still here afterwards isn't signed in, whatever the answer was.
  const end = () => setFailed(true)
  const start = () => void startGuest().then(end, end)
  useEffect(start, [])
  useKeepTrying(hasFailed, start)
  return <LoadingScreen slow={hasFailed} message="Setting things up" />
}
