import { isPrintableKey } from '#kit/behaviours/typeahead.ts'
import { isLedAway, isWritingKey } from '#src/navigation/led-away.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { getDraft, setDraft } from './drafts.ts'

const FIELDS = 'input, textarea, [contenteditable=true]'
const COVERS = '[role=dialog], [role=alertdialog], [role=menu]'

/** Until the field of a conversation that opens has the focus, what somebody writes goes into its draft. */
export const writeAhead = (place: string): Stop =>
  takeKeys(
    () => getDraft(place),
    text => setDraft(place, text),
    `${FIELDS}, ${COVERS}`,
  )

/** Keeps what somebody writes while the backend makes their conversation. Called with its place, that gets it as a draft. */
export function holdWriting(): (place?: string) => void {
  let held = ''
  const stop = takeKeys(
    () => held,
    text => void (held = text),
    FIELDS,
  )
  return place => {
    stop()
    if (place !== undefined && held) setDraft(place, getDraft(place) + held)
  }
}

/** Lets somebody go on with a text whose field is gone, until they have another one. */
export const writeOn = (draftKey: string): Stop =>
  takeKeys(
    () => getDraft(draftKey),
    text => setDraft(draftKey, text),
    FIELDS,
    () => true,
  )

/** What has the focus and is among the takers keeps its keys, and so does whoever goes elsewhere by keyboard. */
function takeKeys(
  read: () => string,
  write: (text: string) => void,
  takers: string,
  isMeant = () => !isLedAway(),
): Stop {
  const take = (event: KeyboardEvent) => {
    if (!isWritingKey(event)) return stop()
    if (!isMeant() || event.isComposing || document.activeElement?.closest(takers)) return
    const text = withKey(read(), event)
    if (text === undefined) return
    event.preventDefault()
    event.stopPropagation()
    write(text)
  }
  const stop = () => window.removeEventListener('keydown', take, true)
  window.addEventListener('keydown', take, true)
  return stop
}

/** Nothing for a key that doesn't write. Before a text, the space bar and Enter work the button that has the focus. */
function withKey(text: string, event: KeyboardEvent): string | undefined {
  if (isPrintableKey(event)) return text || event.key !== ' ' ? text + event.key : undefined
  if (text && event.key === 'Backspace') return text.slice(0, -1)
  return text && event.key === 'Enter' ? text : undefined
}
