import { useMemo, useRef, useState } from 'react'
import { randomId } from '#core/random-id.ts'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { useMessageDraft } from '#src/host/drafts/use-draft.ts'
import { useDepsEffect } from '#src/lib/use-effects.ts'
import type { SessionItem } from '../session/session-items.ts'
import type { Session } from '../session/use-session.ts'
import type { SessionRowActions } from './session-contexts.ts'

/**
 * What somebody writes into a session. It stays while they look elsewhere, and comes back when it couldn't be sent, unless
 * there is a new text by then.
 */
export function useSessionText(place: string, items: readonly SessionItem[]) {
  const [text, setText] = useMessageDraft(place)
  const [messageId, setMessageId] = useState(randomId)
  const failed = items.find(item => item.kind === 'message' && item.status === 'failed' && item.text === text)
  const field = useRef<HTMLTextAreaElement>(null)
  const [returns, setReturns] = useState(0)
  useDepsEffect([returns], () => {
    // Its row keeps it, so what is typed now is a message of its own.
    if (failed) field.current?.select()
  })
  return {
    field,
    text,
    setText,
    /** It is there again because it couldn't be sent. */
    hasFailed: failed !== undefined,
    /** Takes the text out of its field. What sends it throws when that fails. */
    submit: async (send: (text: string, messageId: string) => Promise<void>) => {
      setText('')
      setMessageId(randomId())
      try {
        // The same message again takes the place of the one that failed.
        await send(text, failed?.kind === 'message' ? failed.id : messageId)
      } catch {
        if (getDraft(place)) return
        setDraft(place, text)
        setReturns(count => count + 1)
      }
    },
  }
}

/** What can be done with a message that failed. Either way it leaves the field, should it be there again. */
export const useFailedMessages = (
  place: string,
  { send, drop }: Pick<Session, 'send' | 'drop'>,
): Pick<SessionRowActions, 'onTryAgain' | 'onDrop'> =>
  useMemo(() => {
    const clear = (text: string) => {
      if (getDraft(place) === text) setDraft(place, '')
    }
    return {
      onTryAgain({ id, text, files }) {
        clear(text)
        send(text, id, files).catch(() => {}) // its row says so
      },
      onDrop({ id, text }) {
        clear(text)
        drop(id)
      },
    }
  }, [place, send, drop])
