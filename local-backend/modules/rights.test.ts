import { join } from 'node:path'
import { expect, test } from 'vitest'
import { fieldsOf, isRecord, toJsonSchema } from '#core/json-schema.ts'
import { account } from '#modules/account/contract.ts'
import { billing } from '#modules/billing/contract.ts'
import { capability } from '#modules/capability/contract.ts'
import { card } from '#modules/card/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { member as memberContract } from '#modules/member/contract.ts'
import { message } from '#modules/message/contract.ts'
import { EVERYWHERE_PLACE } from '#modules/project/place.ts'
import { server } from '#modules/server/contract.ts'
import { voice } from '#modules/voice/contract.ts'
import { accounts, operators, putAccount } from '../people/accounts.ts'
import { putAsk } from '../places/asks.ts'
import { uploads } from '../places/uploads.ts'
import { fillSample } from '../sample/fill.ts'
import type { MakeChange } from '../server/change.ts'
import { commandsOf } from '../server/commands.ts'
import { readDataFile } from '../server/data-file.ts'
import { Refusal } from '../server/endpoint.ts'
import { startTestBackend } from '../testing/test-backend.ts'
import { modules } from './all.ts'

/** What people may do with a place and what lies in it, from who only reads on to who runs it. */
const reads = `card.removeComment channel.markRead directChat.archive directChat.removeMember message.remove
  moderation.reportMessage readState.*`
const works = `ask.* backgroundMessage.* binding.* card.* change.* connector.finishSignIn
  connector.refresh connector.startSignIn environment.* file.* gitHost.* health.*
  infrastructure.* memory.* mirror.* model.* output.* pullRequest.* review.* thread.* trigger.*`
const says = `${reads} channel.createThread channel.updateThread message.* presence.* voice.join voice.ring voice.sfuOpen`
const talks = `${reads} ${works} bot.* channel.createThread channel.updateThread message.* presence.* project.rename
  voice.join voice.ring voice.sfuOpen`
const builds = `${talks} channel.archive channel.setTopic`
const chats = `${talks} channel.pin connector.* directChat.* voice.*`
const orders = `${talks} channel.pin voice.*`
const runs = `${orders} capability.* channel.* connector.* project.*`
const none = ''

/** What is one's own to do, and what one may do in a server whatever one sees there. */
const own = 'bot.create computer.* inbox.* instructions.create project.create readState.* server.create'
const present = `${own} member.leave member.makeInvite moderation.reportPerson presence.heartbeat`
const member = `${present} project.saveTemplate`
const moderator = `${member} member.* moderation.* voice.moderate`
const manager = `${moderator} account.* billing.* capability.* channel.* server.*`

const PLACES = ['channel', 'private channel', 'project', 'private project'] as const
const IN_SERVER = {
  owner: [manager, runs, runs, runs, runs],
  admin: [manager, runs, runs, runs, runs],
  moderator: [moderator, orders, none, `${orders} ${builds}`, none],
  picked: [member, talks, talks, builds, builds],
  member: [member, talks, none, builds, none],
  guest: [member, talks, none, builds, none],
  chatOnly: [present, says, none, says, none],
  muted: [present, reads, reads, reads, reads],
  putOut: [own, none, none, none, none],
  outsider: [own, none, none, none, none],
}
const CHATS = ['chat', 'group'] as const
const IN_CHATS = {
  owner: [manager, chats, chats],
  blocked: [member, reads, chats],
  outsider: [own, none, none],
}

const backend = await startTestBackend()
const { call, signUp, letIn } = backend
fillSample(backend)

const NAMES = [
  'admin',
  'moderator',
  'picked',
  'member',
  'guest',
  'chatOnly',
  'muted',
  'putOut',
  'outsider',
  'blocked',
] as const
const ids = Object.fromEntries(
  await Promise.all(NAMES.map(async name => [name, (await signUp(`the_${name.toLowerCase()}`)).id])),
)
ids.owner = call(ids.outsider, account, 'lookup', { name: 'mara' })?.id ?? ''
const [tidepool] = call(ids.owner, server, 'mine', {}).items
const serverId = tidepool?.id ?? ''
const scopeId = `server:${serverId}`
const channelId = (name: string) =>
  call(ids.owner, channel, 'list', { serverId }).items.find(known => known.name === name)?.id ?? ''
const places = { channel: channelId('app'), project: channelId('Offline release') }

// Everybody was there and said something, before some were sent out, muted or blocked.
const insiders = NAMES.filter(name => name !== 'outsider')
for (const name of insiders) letIn(serverId, { id: ids[name] }, name === 'admin' || name === 'moderator' ? [name] : [])
call(ids.owner, billing, 'setSeats', { payer: scopeId, quantity: 20 })
for (const name of insiders) {
  const seat = { scopeId, object: scopeId, relation: 'seat', subject: `user:${ids[name]}` }
  call(ids.owner, capability, 'grant', seat)
}
for (const name of insiders) {
  const id = ids[name]
  const placeId = `channel:${places.channel}` as const
  const { id: messageId } = call(id, message, 'send', { placeId, text: `The ${name} was here` })
  call(id, channel, 'createThread', { serverId, parentId: places.channel, messageId, name: `Thread of ${name}` })
  const { id: cardId } = call(id, card, 'create', { projectId: places.project, title: `Card of ${name}` })
  call(id, card, 'comment', { projectId: places.project, id: cardId, text: `The ${name} agrees` })
  backend.change(change => {
    const options = [{ value: 'yes', label: 'Yes' }]
    const bot = { kind: 'bot', id: 'scout' } as const
    putAsk(change, { askedBy: bot, placeId: places.project, askedOf: id, request: `Go on, ${name}?`, options })
  })
}
const chatWith = (...names: string[]) =>
  call(ids.owner, directChat, 'open', { members: names.map(name => ({ id: ids[name], kind: 'person' as const })) }).id
const direct = { chat: chatWith('blocked'), group: chatWith('blocked', 'member') }
for (const id of Object.values(direct))
  call(ids.blocked, message, 'send', { placeId: `dm:${id}`, text: 'Hello to you' })
call(ids.owner, capability, 'revoke', {
  scopeId,
  object: scopeId,
  relation: 'seat',
  subject: `user:${ids.chatOnly}`,
})
call(ids.owner, account, 'block', { id: ids.owner, blockedId: ids.blocked })
call(ids.owner, memberContract, 'timeout', { serverId, memberId: ids.muted, minutes: 60 })
call(ids.owner, memberContract, 'remove', { serverId, memberId: ids.putOut })
backend.change(change => {
  const guest = accounts(change.store).get(ids.guest)
  if (guest) putAccount(change, { ...guest, isGuest: true })
  operators(change.store).remove(ids.owner)
})

type Row = Readonly<Record<string, unknown>>
const rows: { readonly kind: string; readonly row: Row }[] = []
readDataFile(
  join(backend.folder, 'data.jsonl'),
  () => {},
  ([type, table, , row]) => {
    const kind = String(table).replace(/ \S*\d.*$/, '')
    if (type === 'row' && isRecord(row)) rows.push({ kind, row: isRecord(row.message) ? row.message : row })
  },
)

/** Each command with the fields that name something. */
const isName = (field: string) => /^id$|Id$|^object$/.test(field)
const commands = modules.flatMap(({ contract }) =>
  Object.entries(contract.commands).map(([command, { effect, input, example }]) => {
    const schema = input && toJsonSchema(input, 'input')
    const names = [...(fieldsOf(schema)?.keys() ?? [])].filter(isName)
    return { command: `${contract.name}.${command}`, effect, names, example: isRecord(example) ? example : {} }
  }),
)

class Written extends Error {}
const undone: MakeChange = (work, at) =>
  backend.change(context => {
    const result = work(context)
    if (context.store.hasWritten()) throw new Written()
    return result
  }, at)
const run = commandsOf(modules, undone)

type Attempt = { readonly command: string; readonly effect: string; readonly input: Row }
type Outcome = { readonly answer: unknown } | 'written' | Refusal

function attempt(userId: string, { command, input }: Attempt): Outcome {
  try {
    return { answer: run(userId, command, input) }
  } catch (error) {
    if (error instanceof Written) return 'written'
    if (error instanceof Refusal) return error
    // An undone removal took the bytes of a file along.
    if (isMissingFile(error)) return { answer: '' }
    throw error
  }
}

/**
 * Every command with the names of a place and of what lies in it: one record of each kind, and of each kind one of those
 * whose rights were taken away.
 */
function attemptsOn(placeId: string): Attempt[] {
  const [, id = placeId] = placeId.split(':')
  const inside = rowsIn(id)
  const records = ['', ids.muted, ids.putOut, ids.blocked].flatMap(person => [
    ...new Map(inside.filter(({ text }) => text.includes(person)).map(({ kind, row }) => [kind, row])).values(),
  ])
  const at = { placeId, serverId, channelId: id, roomId: id, parentId: id, projectId: id, object: `channel:${id}` }
  const named = [{}, ...new Set(records)].map((record: Row): Row => {
    return { ...at, messageId: record.id, commentId: record.id, cardId: record.id, ...record }
  })
  return commands.flatMap(({ command, effect, names, example }) => {
    const inputs = new Map<string, Row>()
    for (const record of named) {
      const fields = names.filter(name => record[name] !== undefined).map(name => [name, record[name]])
      for (const scope of names.includes('scopeId') ? [scopeId, placeId] : ['']) {
        const input = { ...example, ...Object.fromEntries(fields), ...(scope && { scopeId: scope }) }
        inputs.set(`${fields.join()} ${scope}`, input)
      }
    }
    return Array.from(inputs.values(), input => ({ command, effect, input }))
  })
}

const attempts = new Map<string, readonly Attempt[]>()

/** What the owner doesn't find isn't there for anybody. */
function attemptsIn(placeId: string): readonly Attempt[] {
  const known = attempts.get(placeId)
  if (known) return known
  const found = attemptsOn(placeId).filter(one => {
    const outcome = attempt(ids.owner, one)
    if (outcome instanceof Refusal) return outcome.status !== 404 && outcome.status !== 400
    return outcome === 'written' || one.effect === 'read'
  })
  attempts.set(placeId, found)
  return found
}

const texts = rows.map(({ kind, row }) => ({ kind, row, text: JSON.stringify(row) }))
const rowsIn = (id: string) => texts.filter(({ text }) => text.includes(id))

function tryAll(userId: string, placeId: string, isSecret: boolean) {
  const inside = rowsIn(placeId.replace(/^.*:/, ''))
  const words = isSecret ? inside.flatMap(({ row }) => [row.text, row.title, row.request]).filter(isLong) : []
  const did = new Set<string>()
  const read = new Set<string>()
  const told = new Set<string>()
  for (const one of attemptsIn(placeId)) {
    const { command, effect } = one
    if (did.has(command) || (effect === 'read' && !isSecret && command !== 'message.list')) continue
    const outcome = attempt(userId, one)
    if (outcome === 'written') did.add(command)
    if (outcome === 'written' || outcome instanceof Refusal) continue
    if (effect === 'read') read.add(command)
    const answer = JSON.stringify(outcome.answer)
    if (words.some(text => answer.includes(text))) told.add(command)
  }
  return { did: [...did], read: [...read], told: [...told] }
}
const isMissingFile = (error: unknown) => isRecord(error) && error.code === 'ENOENT'
const isLong = (value: unknown): value is string => typeof value === 'string' && value.length > 8

/** The forms are names of commands, or the beginning of some. */
const isOneOf = (forms: string, command: string) =>
  forms
    .trim()
    .split(/\s+/)
    .some(form => (form.endsWith('*') ? command.startsWith(form.slice(0, -1)) : command === form))

/** Whether somebody reads and speaks in a place, and what they do or are told beyond what is allowed. */
function seen(who: string, placeId: string, anyway: string, allowed: string) {
  const { did, read, told } = tryAll(ids[who], placeId, allowed === none)
  return {
    reads: read.includes('message.list'),
    speaks: did.includes('message.send'),
    beyond: did.filter(command => !isOneOf(`${anyway} ${allowed}`, command)),
    told,
  }
}

const expected = (allowed: string) => ({
  reads: allowed !== none,
  speaks: allowed !== none && allowed !== reads,
  beyond: [],
  told: [],
})

test('a stranger changes nothing of what others have', () => {
  const changed = attemptsOn('').filter(one => attempt(ids.outsider, one) === 'written')
  expect(changed.map(({ command }) => command).filter(command => !isOneOf(own, command))).toEqual([])
})

test('a place of one’s own is no way to what others have', () => {
  const own = call(ids.outsider, server, 'create', { name: 'Own', clientKey: 'own' })
  const { placeId: chat } = call(ids.outsider, directChat, 'open', { members: [{ id: ids.outsider, kind: 'person' }] })
  const photo = { name: 'a.png', type: 'image/png', size: 1, by: ids.owner, at: own.createdAt }
  backend.change(({ store }) => uploads(store).put('photo', { ...photo, placeId: `channel:${places.channel}` }))
  const room = { scopeId: chat, roomId: places.channel, sessionId: 's1' }
  const made = { serverId: own.id, name: 'own', kind: 'text' } as const
  const attempts = {
    'the own model key of somebody': () => call(ids.outsider, channel, 'create', { ...made, id: ids.owner }),
    'the model keys for all': () => call(ids.outsider, channel, 'create', { ...made, id: EVERYWHERE_PLACE }),
    'the sound of a call': () => call(ids.outsider, voice, 'sfuOpen', room),
    'a file': () => call(ids.outsider, server, 'setImage', { id: own.id, which: 'icon', key: 'photo/a.png' }),
  }
  for (const [what, reach] of Object.entries(attempts)) expect.soft(reach, what).toThrow(Refusal)
})

test.each(PLACES)('in a %s nobody does or reads more than they may', place => {
  const index = PLACES.indexOf(place)
  const id = place.endsWith('project') ? places.project : places.channel
  if (place.startsWith('private')) {
    const seeing = { scopeId, object: `channel:${id}`, relation: 'can_view_channel' }
    for (const name of ['picked', 'muted'])
      call(ids.owner, capability, 'grant', { ...seeing, subject: `user:${ids[name]}` })
    call(ids.owner, channel, 'configure', { id, private: true })
  }
  for (const [who, [anyway = none, ...table]] of Object.entries(IN_SERVER)) {
    const allowed = table[index] ?? none
    expect.soft(seen(who, `channel:${id}`, anyway, allowed), who).toEqual(expected(allowed))
  }
})

test.each(CHATS)('in a %s a block holds until somebody else listens', kind => {
  const index = CHATS.indexOf(kind)
  for (const [who, [anyway = none, ...table]] of Object.entries(IN_CHATS)) {
    const allowed = table[index] ?? none
    expect.soft(seen(who, `dm:${direct[kind]}`, anyway, allowed), who).toEqual(expected(allowed))
  }
})
