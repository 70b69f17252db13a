import type { ChatPlaceId } from '#modules/fields.ts'
import type { Message } from '#modules/message/data.ts'
import { accounts, shownName } from '../people/accounts.ts'
import { messagesIn, withNames, type StoredMessage } from '../places/messages.ts'
import { bareId } from '../places/places.ts'
import { projectOf } from '../places/scopes.ts'
import { isArchived, isPaused } from '../places/triggers.ts'
import { mayDirect, startThread } from '../places/work-threads.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { shortLine } from '../server/fields.ts'
import { definePlay } from './plays.ts'
import { filesOf, linesFrom, sayOnce, stepsOf, type StoredLine, write, type Beat } from './sessions.ts'
import { beginWork } from './thread-work.ts'

type Heard = { readonly projectId: string; readonly userId: string; readonly text: string }

export const coordinatorSession = (projectId: string) => `coordinator:${projectId}`

/** No model runs here: a question is answered with what this is, and everything else becomes a thread. */
const coordinating = definePlay(
  'coordinator',
  (heard: Heard) =>
    stepsOf({
      session: coordinatorSession(heard.projectId),
      goesOn: () => true,
      beats: beatsFor(heard),
      last: change => hearNext(change, heard.projectId),
    }),
  (store, { projectId }) => isPaused(store, projectId),
)

/** What was said while it was busy. A new row for each message, since texts may be long; older rows hold several. */
const unheard = (store: Store) => store.table<readonly Heard[]>('coordinatorUnheard')
const unheardIn = (store: Store, projectId: string) =>
  [...unheard(store).entries()].filter(([, [first]]) => first?.projectId === projectId)

function beatsFor({ projectId, userId, text }: Heard): readonly Beat[] {
  if (!text.trim()) return [{ say: 'I’ve got it. What should come of it?' }]
  if (text.trim().endsWith('?')) {
    const say =
      'No model runs on this machine, so I can’t answer that. Tell me what to do, and I’ll start a thread for it.'
    return [{ tool: 'thread.list' }, { say }]
  }
  if (/\bquorvex:\/\/channels\//.test(text)) {
    return [{ tool: 'thread.list' }, { say: 'I know that conversation now. What should come of it?' }]
  }
  return [
    { tool: 'thread.start' },
    {
      run(change) {
        const title = shortLine(text, 200)
        beginWork(change, startThread(change, { projectId, title, brief: text, requestedBy: userId }))
      },
    },
    { say: 'I’ve started a thread for this. It asks you when it needs something.' },
  ]
}

/** What people send to a project's channel, as "Forward" does, is said to its coordinator. */
export function hearInChannel(change: Change, { id, author, text, attachments }: Message, projectId: string) {
  const { store } = change
  const files = filesOf(store, attachments)
  write(change, coordinatorSession(projectId), { type: 'message', text, by: author.id, messageId: id, files })
  // Whoever only reads the project talks there, and has nothing made.
  const heard = { projectId, userId: author.id, text: withNames(text) }
  if (mayDirect(store, author.id, projectId)) hearInProject(change, heard)
}

/** What people told a project's coordinator in its chat. What was sent to the project's channel stands there, too. */
export function toldCoordinator(store: Store, userId: string, placeId: ChatPlaceId): readonly StoredMessage[] {
  const projectId = bareId(placeId)
  if (!projectOf(store, userId, projectId, 'read')) return []
  return (linesFrom(store, coordinatorSession(projectId), 0) as readonly StoredLine[]).flatMap(line => {
    const { type, messageId: id, text = '', by = '', files = [], at } = line
    const account = accounts(store).get(by)
    if (type !== 'message' || !id || !account || messagesIn(store, placeId).get(id)) return []
    const author = { kind: 'person', id: by } as const
    const said = { id, placeId, kind: 'text', text, author, authorName: shownName(account), at } as const
    return { message: { ...said, attachments: [...files], reactions: [] }, mentions: [] }
  })
}

export function hearInProject(change: Change, heard: Heard) {
  const { store } = change
  const { projectId } = heard
  if (isPaused(store, projectId)) {
    const [state, end] = isArchived(store, projectId) ? ['archived', 'brings it back'] : ['paused', 'resumes it']
    const text = `This project is ${state}. I’ll see to it when somebody ${end}.`
    sayOnce(change, coordinatorSession(projectId), text)
  }
  if (!coordinating.isOn(store, projectId)) return coordinating.begin(change, projectId, heard)
  unheard(store).put(`${projectId} ${change.newId()}`, [heard])
}

function hearNext(change: Change, projectId: string) {
  const [row] = unheardIn(change.store, projectId)
  const [key = '', [next, ...later] = []] = row ?? []
  if (!next) return
  if (later.length > 0) unheard(change.store).put(key, later)
  else unheard(change.store).remove(key)
  coordinating.begin(change, projectId, next)
}

export function stopCoordinator(change: Change, projectId: string) {
  for (const [key] of unheardIn(change.store, projectId)) unheard(change.store).remove(key)
  if (!coordinating.isOn(change.store, projectId)) return
  coordinating.end(change, projectId)
  write(change, coordinatorSession(projectId), { type: 'stopped' })
}
