import { channel } from '#modules/channel/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { message } from '#modules/message/contract.ts'
import { readState } from '#modules/read-state/contract.ts'
import { server } from '#modules/server/contract.ts'
import type { Role } from '#modules/member/data.ts'
import type { Member } from '#modules/project/data.ts'
import type { Backend } from '../backend.ts'
import { accounts, newAccount, operators } from '../people/accounts.ts'
import { setPassword } from '../people/passwords.ts'
import { addMember } from '../places/members.ts'
import { addProject } from '../places/projects.ts'
import { grantKey, grants } from '../places/rights.ts'
import { chats } from './chats.ts'
import { parts } from './parts.ts'
import { people, SAMPLE_PASSWORD, type Name } from './people.ts'
import { shoreWatchers } from './shore-watchers.ts'
import type { Line, SampleChannel, Talk } from './talk.ts'
import { tidepool } from './tidepool.ts'

const PROJECT = 'Offline release'

const HOUR_MS = 3_600_000
const hoursAgo = (hours: number) => new Date(Date.now() - hours * HOUR_MS)
/** What was said later is unread for everybody. */
const LAST_READ = hoursAgo(4)

/** Nobody writes faster. */
const TYPING_MS = 150

const NAMES = Object.keys(people) as Name[]

/** Gives an empty backend a few people who have worked together for a while. */
export function fillSample({ call, change }: Pick<Backend, 'call' | 'change'>) {
  const ids = new Map<Name, string>()
  const idOf = (name: Name) => ids.get(name) ?? ''
  /** A month ago, a minute later each time. */
  let minutes = 0
  const early = () => new Date(Date.now() - 30 * 24 * HOUR_MS + ++minutes * 60_000)

  change(context => {
    const { store, newId, now } = context
    if (accounts(store).size > 0) return
    for (const name of NAMES) {
      const identity = { authId: newId(), name, email: `${name}@tidepool.example` }
      const account = { ...newAccount(context, identity), ...people[name], emailVerifiedAt: now, starterAt: now }
      accounts(store).put(account.id, account)
      setPassword(store, account.id, SAMPLE_PASSWORD)
      ids.set(name, account.id)
    }
    operators(store).put(idOf('mara'), true)
  }, early())
  if (ids.size === 0) return

  const serverId = fillServer('Tidepool', 'waves', tidepool, { jonas: 'admin', lucia: 'moderator' })
  const open = fillServer('Shore Watchers', 'shell', shoreWatchers, { lucia: 'admin' })
  call(idOf('mara'), server, 'setVisibility', { id: open, visibility: 'public' }, early())
  for (const { name, members, talks } of chats) {
    const [first = 'mara', ...others] = members
    const list = others.map(other => ({ id: idOf(other), kind: 'person' as const }))
    const { id, placeId } = call(idOf(first), directChat, 'open', { members: list }, early())
    if (name) call(idOf(first), directChat, 'rename', { id, name }, early())
    fillPlace(placeId, talks, members)
  }
  const projectId = fillProject()
  for (const part of parts) part({ call, change, serverId, projectId, idOf, hoursAgo })

  /** The project belongs to the channel in which it is talked about. */
  function fillProject(): string {
    const { items } = call(idOf('mara'), channel, 'list', { serverId })
    const id = items.find(({ name }) => name === PROJECT)?.id ?? ''
    const members = NAMES.map((name): Member => ({ id: idOf(name), kind: 'person', rights: ['read', 'write'] }))
    change(context => addProject(context, { id, name: PROJECT, members }), early())
    return id
  }

  function fillServer(name: string, icon: string, list: readonly SampleChannel[], roles: Partial<Record<Name, Role>>) {
    const owner = idOf('mara')
    const { id } = call(owner, server, 'create', { name, mark: { icon }, clientKey: name }, early())
    change(context => {
      for (const person of NAMES) {
        const role = roles[person]
        if (person !== 'mara') addMember(context, id, idOf(person), role && { roles: [role] })
      }
    }, early())
    const [general] = call(owner, channel, 'list', { serverId: id }).items
    for (const { talks = [], onlyFor, kind = 'text', topic, ...fields } of list) {
      const known = general?.name === fields.name ? general : undefined
      const made = known ?? call(owner, channel, 'create', { ...fields, serverId: id, kind }, early())
      if (topic) call(owner, channel, 'setTopic', { id: made.id, topic }, early())
      if (onlyFor) letOnly(onlyFor, made.id, id)
      fillPlace(`channel:${made.id}`, talks, onlyFor ? ['mara', 'jonas', ...onlyFor] : NAMES)
    }
    return id
  }

  function letOnly(names: readonly Name[], channelId: string, serverId: string) {
    call(idOf('mara'), channel, 'configure', { id: channelId, private: true }, early())
    change(({ store, now }) => {
      const scopeId = `server:${serverId}`
      for (const name of names) {
        const tuple = { object: `channel:${channelId}`, relation: 'can_view_channel', subject: `user:${idOf(name)}` }
        const grant = { ...tuple, scopeId, grantedBy: idOf('mara'), grantedAt: now }
        grants(store, scopeId).put(grantKey(tuple), grant)
      }
    })
  }

  function fillPlace(placeId: ChatPlaceId, talks: readonly Talk[], readers: readonly Name[]) {
    for (const { hoursAgo: hours, lines } of talks) say(placeId, lines, hoursAgo(hours).getTime())
    markRead(placeId, readers)
  }

  function markRead(placeId: ChatPlaceId, readers: readonly Name[]) {
    const through = LAST_READ.toISOString()
    for (const reader of readers) call(idOf(reader), readState, 'markRead', { placeId, through })
  }

  function say(placeId: ChatPlaceId, lines: readonly Line[], begin: number) {
    const sent: string[] = []
    let time = begin
    for (const { by, text, reactions = {}, repliesBack, pinned, poll, thread } of lines) {
      time += 20_000 + text.length * TYPING_MS
      const at = new Date(time)
      const replyTo = repliesBack === undefined ? undefined : sent.at(-repliesBack)
      const asked = poll && { answers: [...poll.answers] }
      const { id } = call(idOf(by), message, 'send', { placeId, text, replyTo, poll: asked }, at)
      sent.push(id)
      for (const [emoji, names] of Object.entries(reactions)) {
        for (const name of names) call(idOf(name), message, 'react', { id, emoji }, at)
      }
      for (const name of NAMES) {
        const answerIndex = poll?.votes[name]
        if (answerIndex !== undefined) call(idOf(name), message, 'vote', { id, answerIndex }, at)
      }
      if (pinned) call(idOf(by), channel, 'pin', { messageId: id, pinned }, new Date(time + 5000))
      if (!thread) continue
      const parentId = placeId.replace('channel:', '')
      const { serverId } = call(idOf(by), channel, 'get', { id: parentId })
      const opened = { serverId, parentId, messageId: id, name: thread.name }
      const made = call(idOf(by), channel, 'createThread', opened, at)
      say(`channel:${made.id}`, thread.lines, time)
      markRead(`channel:${made.id}`, NAMES)
    }
  }
}
