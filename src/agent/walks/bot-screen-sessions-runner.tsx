import { useEffect } from 'react'
import { currentProfileId } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { runBotScreenSessions } from './run-screen-sessions.ts'

/** Lets bots lead whoever is signed in. */
export function BotScreenSessionsRunner() {
  const connection = useModulesConnection()
  const personId = currentProfileId()
  useEffect(() => (personId ? runBotScreenSessions(connection, personId) : undefined), [connection, personId])
  return null
}
