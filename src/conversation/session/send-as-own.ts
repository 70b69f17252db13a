import { randomId } from '#core/random-id.ts'
import { endText, returnText, sendAsMessage } from '#src/host/drafts/sent-texts.ts'
import { PAGE } from '#src/host/drafts/text-records.ts'
import type { SessionPort } from './session-port.ts'

/** Names what is kept of a session here. Of one without a name nothing outlasts the page. */
export const sessionName = (port: SessionPort | undefined): string =>
  (port && ('stream' in port ? port.stream.key : port.key)) ?? `${PAGE}:${randomId()}`

/** Sends a message that shows in its session at once, and stays there when it fails. */
export async function sendAsOwn(
  session: string,
  port: SessionPort,
  ...[text, id, files]: Parameters<SessionPort['send']>
): Promise<void> {
  sendAsMessage(id, { session, text, files })
  try {
    await port.send(text, id, files)
  } catch (error) {
    returnText(id)
    throw error
  }
  endText(id)
}
