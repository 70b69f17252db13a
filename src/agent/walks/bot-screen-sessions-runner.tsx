import { useEffect } from 'react'
import { currentProfileId } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import type { FollowMode } from './follow-mode.ts'
import { runBotScreenSessions } from './run-screen-sessions.ts'

/** Lets bots lead whoever is signed in. */
export function BotScreenSessionsRunner({ follow }: { readonly follow: FollowMode }) {
  const connection = useModulesConnection()
  const personId = currentProfileId()
  useEffect(
    () => (personId ? runBotScreenSessions(connection, personId, follow) : undefined),
    [connection, personId, follow],
  )
  return null
}
