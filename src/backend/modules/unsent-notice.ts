import { isRecord } from '#core/json-schema.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage, toastFailure } from '#src/backend/failure-message.ts'
import { cutText } from '#src/lib/cut-text.ts'
import type { Unsent } from '#src/records/records-options.ts'

const MAX_EXCERPT = 120
const TITLE = "A change couldn't be saved."

/** Tells that a change was given up, and offers to try it again or to take what was written elsewhere. */
export function showUnsent({ requestId, input, refusal, retry, discard }: Unsent) {
  if (refusal) {
    const description = failureMessage(refusal)
    // A day without a connection may leave many that are refused for the same reason.
    return void defaultToaster.error({ id: `refused:${description}`, title: TITLE, description })
  }
  const text = writtenText(input)
  const takeText = async () => {
    await navigator.clipboard.writeText(text)
    discard()
  }
  defaultToaster.error({
    id: `unsent:${requestId}`,
    title: TITLE,
    description: text.length > MAX_EXCERPT ? `${cutText(text, MAX_EXCERPT)}…` : text,
    duration: Infinity,
    action: { label: 'Try again', onAction: () => void toastFailure(retry(), TITLE) },
    cancel: text
      ? { label: 'Copy text', onCancel: () => toastFailure(takeText(), "The text couldn't be copied.") }
      : { label: 'Discard', onCancel: discard },
  })
}

/** The longest text that isn't just a name of something. */
function writtenText(input: unknown): string {
  const texts = Object.entries(isRecord(input) ? input : {})
    .filter(([field]) => !/^id$|Id$|Key$/.test(field))
    .flatMap(([, value]) => (typeof value === 'string' ? [value] : []))
  return texts.reduce((longest, text) => (text.length > longest.length ? text : longest), '')
}
