import { useCallback, useEffect, useMemo, useState } from 'react'
import { dropText, findTexts } from '#src/host/drafts/text-records.ts'
import { useTexts } from '#src/host/drafts/use-text.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { useStore } from '#src/lib/use-store.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { usePersistence } from '#src/records/records-binding.tsx'
import { followSession } from './follow-session.ts'
import { isOwnMessage, isTold, withOwnMessages } from './own-messages.ts'
import { sendAsOwn, sessionName } from './send-as-own.ts'
import type { SessionItem } from './session-items.ts'
import type { SessionPort } from './session-port.ts'
import { emptySession } from './session-state.ts'

export type Session = {
  readonly items: readonly SessionItem[]
  /** Those that were there when it was opened, once that is known. */
  readonly before?: readonly SessionItem[]
  /** Resolves when the message is accepted; its row shows at once. */
  readonly send: SessionPort['send']
  /** Forgets a message that didn't go out. */
  readonly drop: (messageId: string) => void
}

/** What happens in a working session. Each session needs a component of its own: the items belong to the first port. */
export function useSession(port: SessionPort | undefined, viewerId: string): Session {
  const [session] = useState(() => valueStore(emptySession))
  const [name] = useState(() => sessionName(port))
  const [before, setBefore] = useState<readonly SessionItem[]>()
  const [waker] = useState(createListeners)
  const persistence = usePersistence()
  useEffect(() => {
    if (!port) return undefined
    const controller = new AbortController()
    const onCurrent = () => {
      const items = withOwnMessages(session.get().items, findTexts(isOwnMessage(name)), viewerId)
      setBefore(known => known ?? items)
    }
    void followSession({ port, session, onCurrent, signal: controller.signal, waker, persistence })
    return () => controller.abort()
  }, [port, session, name, viewerId, waker, persistence])

  const send = useCallback<SessionPort['send']>(
    async (...message) => {
      if (!port) return
      // Also what failed may have arrived.
      await sendAsOwn(name, port, ...message).finally(waker.tell)
    },
    [port, name, waker],
  )
  const { items } = useStore(session)
  const own = useTexts(isOwnMessage(name))
  useEffect(() => {
    for (const { id } of own) if (isTold(items, id)) dropText(id)
  }, [items, own])
  return {
    items: useMemo(() => withOwnMessages(items, own, viewerId), [items, own, viewerId]),
    before,
    send,
    drop: dropText,
  }
}
