import { isAgentSource } from '#kit/core/state/change-source.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { counted } from '#src/lib/counted.ts'
import { onSessionEnd } from '#src/lib/session-scope.ts'
import { requestNews } from '#src/records/commands/request-news.ts'
import { joined, newText, shownIn, takeFromField, type TextPlace, uncoverTexts } from './drafts.ts'
import { dropText, findTexts, keepText, PAGE, textRecordOf, type TextRecord } from './text-records.ts'

const QUEUE = 'queue'
const lockOf = (page: string) => `texts:${page}`
// Held as long as the page lives.
void navigator.locks?.request(lockOf(PAGE), () => new Promise(() => {}))

/**
 * Marks a text as on its way, and takes it out of its field unless that says something else by now. `returnText` puts it
 * back. Gives the id under which it is sent: the given one, else the draft's own if it says just this over the same value
 * (`over`), so that a repeated send is recognised.
 */
export function sendText(place: TextPlace, text: string, over?: string, id?: string): string {
  const shown = shownIn(place)
  const isThere = joined(shown) === text
  const isSame = isThere && shown.length === 1 && shown[0]?.over === over && id === undefined
  const only = isSame ? shown[0] : undefined
  if (isThere && !only) shown.forEach(takeFromField)
  const sent = { ...(only ?? newText(place, id)), text, over, by: PAGE, at: Date.now() }
  keepText({ ...sent, state: 'sent' })
  if (!isAgentSource()) uncoverTexts()
  return sent.id
}

/** A session shows the text as its message. Some come from no field. */
export function sendAsMessage(id: string, message: NonNullable<TextRecord['message']>): void {
  keepText({ ...newText('', id), ...textRecordOf(id), message, state: 'sent', by: PAGE })
}

/** Somebody has it. A session's row stays until the session tells of it. */
export function endText(id: string): void {
  const text = textRecordOf(id)
  if (text?.message) keepText({ ...text, state: 'arrived' })
  else if (text) dropText(id)
}

const returns = createListeners<[id: string]>()
/** Hears of what comes back, so that nobody sends it any more. */
export const onTextReturned = returns.add

/** Puts a text back into its field after sending failed. It keeps its id, since only the answer may have been lost. */
export function returnText(id: string): void {
  const text = textRecordOf(id)
  if (text?.state !== 'sent') return
  const { person, place, at, over, message } = text
  const since = shownIn(place, person)
  const isNewer = (other: TextRecord) => other.state === 'sent' && other.place === place && other.at > at
  if (over !== undefined && (since.length > 0 || findTexts(isNewer, person).length > 0)) return dropText(id)
  keepText({ ...text, state: message && (!text.text || since.length > 0) ? 'failed' : 'back' })
  returns.tell(id)
}

/** It goes with its place. */
export function takeAway(id: string): void {
  dropText(id)
  returns.tell(id)
}

requestNews.add((id, news) => {
  const text = textRecordOf(id)
  if (news === 'done') endText(id)
  else if (news === 'refused') returnText(id)
  else if (text) keepText({ ...text, by: QUEUE })
})

export const hasReturned = (id: string): boolean => textRecordOf(id)?.state === 'back'

const findSent = () => findTexts(({ state }) => state === 'sent')

onSessionEnd(() => {
  const waiting = findSent()
  waiting.forEach(({ id }) => returnText(id))
  // The notices of the session go first.
  if (waiting.length > 0) setTimeout(tellUnsent, 0, waiting.length)
})

function tellUnsent(count: number) {
  const title = `${counted(count, 'message')} ${count === 1 ? "wasn't" : "weren't"} sent.`
  const description =
    'You were signed out before there was a connection. Sign in again to find your words where you wrote them.'
  defaultToaster.error({ title, description })
}

/** After a start: what a page had on its way when it ended comes back, unless a queue has it. */
export function settleTexts(isQueued: (id: string) => boolean): void {
  uncoverTexts()
  const settle = (page: string) => {
    for (const text of findSent().filter(({ by }) => by === page)) {
      if (isQueued(text.id)) keepText({ ...text, by: QUEUE })
      else returnText(text.id)
    }
  }
  for (const page of new Set(findSent().map(({ by = '' }) => by))) {
    if (page === PAGE || page === QUEUE) continue
    // Another window may live on, and send it still.
    if (navigator.locks) void navigator.locks.request(lockOf(page), () => settle(page))
    else settle(page)
  }
}
