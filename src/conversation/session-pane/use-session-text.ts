import { useMemo, useState } from 'react'
import { randomId } from '#core/random-id.ts'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { useMessageDraft } from '#src/host/drafts/use-draft.ts'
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
  return {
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
        if (!getDraft(place)) setDraft(place, text)
      }
    },
  }
}

/** What can be done with a message that failed. Sent once more it leaves the field, should it be there again. */
export const useFailedMessages = (
  place: string,
  { send, drop }: Pick<Session, 'send' | 'drop'>,
): Pick<SessionRowActions, 'onTryAgain' | 'onDrop'> =>
  useMemo(
    () => ({
      onTryAgain({ id, text, files }) {
        if (getDraft(place) === text) setDraft(place, '')
        send(text, id, files).catch(() => {}) // its row says so
      },
      onDrop: drop,
    }),
    [place, send, drop],
  )
