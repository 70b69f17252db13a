import { useCallback, useEffect, useState } from 'react'
import { createListeners } from '#src/lib/listeners.ts'
import { useStore } from '#src/lib/use-store.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { usePersistence } from '#src/records/records-binding.tsx'
import { followSession } from './follow-session.ts'
import type { SessionItem } from './session-items.ts'
import type { SessionPort } from './session-port.ts'
import { emptySession, withFailed, withSending } from './session-state.ts'

type Session = {
  readonly items: readonly SessionItem[]
  /** Resolves when the message is accepted; its row shows at once. */
  readonly send: SessionPort['send']
}

/** What happens in a working session. Each session needs a component of its own: the items belong to the first port. */
export function useSession(port: SessionPort | undefined, viewerId: string): Session {
  const [session] = useState(() => valueStore(emptySession))
  const [waker] = useState(createListeners)
  const persistence = usePersistence()
  useEffect(() => {
    if (!port) return undefined
    const controller = new AbortController()
    void followSession({ port, session, signal: controller.signal, waker, persistence })
    return () => controller.abort()
  }, [port, session, waker, persistence])

  const send = useCallback<SessionPort['send']>(
    async (text, id, files) => {
      if (!port) return
      session.set(withSending(session.get(), { id, text, by: viewerId, files }))
      try {
        await port.send(text, id, files)
      } catch (error) {
        session.set(withFailed(session.get(), id, new Date().toISOString()))
        throw error
      }
      waker.tell()
    },
    [port, session, waker, viewerId],
  )
  const { items } = useStore(session)
  return { items, send }
}
