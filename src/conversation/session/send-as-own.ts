import { randomId } from '#core/random-id.ts'
import { endText, returnText, sendAsMessage } from '#src/host/drafts/sent-texts.ts'
import { PAGE } from '#src/host/drafts/text-records.ts'
import { asAskedNow } from '#src/lib/asked-first.ts'
import type { SessionPort } from './session-port.ts'

/** Names what is kept of a session here. Of one without a name nothing outlasts the page. */
export const sessionName = (port: SessionPort | undefined): string =>
  (port && ('stream' in port ? port.stream.key : port.key)) ?? `${PAGE}:${randomId()}`

/** Ends once each session has all that was said to it, or can't get it. */
const lastWords = new WeakMap<SessionPort, Promise<void>>()

/** Sends a message that shows in its session at once, and stays there when it fails. */
export async function sendAsOwn(
  session: string,
  port: SessionPort,
  ...[text, id, files]: Parameters<SessionPort['send']>
): Promise<void> {
  sendAsMessage(id, { session, text, files })
  try {
    const sent = port.send(text, id, files)
    const before = lastWords.get(port)
    const andBefore = () => before
    lastWords.set(port, sent.then(andBefore, andBefore))
    await sent
  } catch (error) {
    returnText(id)
    throw error
  }
  endText(id)
}

/** Ends a session's work once the last words are there: coming later, they would begin it anew. */
export const afterLastWords = <Answer>(port: SessionPort, end: () => Promise<Answer>): Promise<Answer> =>
  lastWords.get(port)?.then(asAskedNow(end)) ?? end()
