import { sendBetween } from '../places/background-messages.ts'
import { workThreads } from '../places/work-threads.ts'
import type { Sample } from './parts.ts'

type Sent = Pick<Parameters<typeof sendBetween>[1], 'from' | 'to' | 'text' | 'replyTo' | 'heldFor'>

/** What the project's coordinator and its threads wrote to each other. */
export function fillSessionTalk({ change, projectId, idOf, hoursAgo }: Sample) {
  const all = change(({ store }) => [...workThreads.rows(store).values()])
  const ready = all.find(({ state, asideUntil }) => state === 'ready' && !asideUntil)
  const aside = all.find(({ asideUntil }) => asideUntil)
  const coordinator = { kind: 'coordinator', id: projectId }
  const both = { fromPlace: projectId, toPlace: projectId, actedFor: idOf('tom') }
  const send = (hours: number, sent: Sent) =>
    change(context => sendBetween(context, { ...both, ...sent }), hoursAgo(hours)).id

  if (ready) {
    const thread = { kind: 'thread', id: ready.id }
    const text = 'Lucia wrote her steps on the card. Does your test follow them?'
    const replyTo = send(0.9, { from: coordinator, to: thread, text })
    send(0.8, { from: thread, to: coordinator, text: 'Yes, one by one, also the second start of the app.', replyTo })
  }
  if (aside) {
    const text = 'The labels of the map moved to a file of their own. Merge that first.'
    send(0.5, { from: coordinator, to: { kind: 'thread', id: aside.id }, text, heldFor: aside.asideUntil })
  }
}
