import { useMemo, useRef, useState } from 'react'
import { isSearching } from '#src/host/arrival.ts'
import { getDraft } from '#src/host/drafts/drafts.ts'
import { useText } from '#src/host/drafts/use-text.ts'
import { useDepsEffect } from '#src/lib/use-effects.ts'
import type { SessionItem } from '../session/session-items.ts'
import type { Session } from '../session/use-session.ts'
import type { SessionRowActions } from './session-contexts.ts'

/** What somebody writes into a session. It comes back when it couldn't be sent, and goes once the session tells of it. */
export function useSessionText(place: string, items: readonly SessionItem[]) {
  const { text, write, take } = useText(place)
  const hasFailed = items.some(item => item.kind === 'message' && item.status === 'failed' && item.text === text)
  const field = useRef<HTMLTextAreaElement>(null)
  const [returns, setReturns] = useState(0)
  useDepsEffect([returns], () => {
    // Its row keeps it, so what is typed now is a message of its own.
    if (hasFailed && !isSearching()) field.current?.select()
  })
  return {
    field,
    text,
    setText: write,
    /** It is there again because it couldn't be sent. */
    hasFailed,
    /** Takes the text out of its field. What sends it throws when that fails. */
    submit: async (send: (text: string, messageId: string) => Promise<void>) => {
      const taken = take()
      try {
        await send(taken.text, taken.id)
        taken.told()
      } catch {
        taken.refused()
        if (getDraft(place) === taken.text) setReturns(count => count + 1)
      }
    },
  }
}

/** What can be done with a message that failed. Either way it leaves the field, should it be there again. */
export const useFailedMessages = ({
  send,
  drop,
}: Pick<Session, 'send' | 'drop'>): Pick<SessionRowActions, 'onTryAgain' | 'onDrop'> =>
  useMemo(
    () => ({
      onTryAgain: ({ id, text, files }) => void send(text, id, files).catch(() => {}), // its row says so
      onDrop: ({ id }) => drop(id),
    }),
    [send, drop],
  )
