import { afterAll, expect, test, vi } from 'vitest'
import { binding } from '#modules/binding/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { environment } from '#modules/environment/contract.ts'
import { gitHost } from '#modules/git-host/contract.ts'
import { instructions } from '#modules/instructions/contract.ts'
import { member } from '#modules/member/contract.ts'
import { mirror } from '#modules/mirror/contract.ts'
import { output } from '#modules/output/contract.ts'
import { project } from '#modules/project/contract.ts'
import { server } from '#modules/server/contract.ts'
import { thread } from '#modules/thread/contract.ts'
import { trigger } from '#modules/trigger/contract.ts'
import { makerLeftReason } from '#modules/trigger/data.ts'
import { fire } from '../actors/triggers.ts'
import { readBytes, writeBytes } from '../files/stored-files.ts'
import { roomOf } from '../places/live-texts.ts'
import { mirrors } from '../places/mirrors.ts'
import { addProject } from '../places/projects.ts'
import { connections } from '../places/repositories.ts'
import { isPaused, triggers } from '../places/triggers.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, change, url } = await startTestBackend()
const [ann, bo, eve] = [await signUp('ann'), await signUp('bo'), await signUp('eve')]
const code = (value: string) => expect.objectContaining({ code: value })

afterAll(() => vi.useRealTimers())

const placeId = 'p-1'
const members = [ann, bo].map(({ id }) => ({
  id,
  kind: 'person' as const,
  rights: ['read' as const, 'write' as const],
}))
change(context => addProject(context, { id: placeId, name: 'App', members }))

test('the thing on the narrowest place holds, and the last attached of its kind', async () => {
  const at = (place: string, thingId: string) => ({ kind: 'policy', thingId, placeId: place })
  const holds = async (place: string) =>
    (await ann.call(binding, 'resolve', { kind: 'policy', placeId: place }))?.thingId
  const inThread = `${placeId}/thread/t`
  expect(await holds(inThread)).toBeUndefined()
  await ann.call(binding, 'attach', at(placeId, 'one'))
  await ann.call(binding, 'attach', at(placeId, 'two'))
  await expect(ann.call(binding, 'attach', at(placeId, 'two'))).rejects.toEqual(code('ALREADY_ATTACHED'))
  await ann.call(binding, 'attach', at(inThread, 'three'))
  expect([await holds(placeId), await holds(inThread)]).toEqual(['two', 'three'])
  const inherited = await ann.call(binding, 'inherited', { kind: 'policy', placeId: inThread })
  expect(inherited.map(({ thingId }) => thingId)).toEqual(['two', 'one', 'three'])
  await ann.call(binding, 'promote', at(placeId, 'one'))
  await ann.call(binding, 'detach', at(inThread, 'three'))
  expect([await holds(placeId), await holds(inThread)]).toEqual(['one', 'one'])
  await expect(ann.call(binding, 'detach', at(inThread, 'three'))).rejects.toEqual(code('NOT_ATTACHED'))
  await expect(ann.call(binding, 'resolve', at('elsewhere', ''))).rejects.toEqual(code('UNKNOWN_PLACE'))
})

test('an environment never tells its secrets', async () => {
  const make = () => ann.call(environment, 'create', { placeId, name: 'Node', key: 'plain', allow: [] })
  const { id } = await make()
  expect(await make()).toMatchObject({ id, packages: [], allow: [] })
  const secret = { name: 'npm', hosts: ['npm.example'], header: 'Authorization', prefix: 'Bearer ' }
  const kept = await ann.call(environment, 'addSecret', { placeId, id, ...secret, value: 's3cret' })
  expect(kept.hostSecrets).toEqual([{ ...secret, id: expect.any(String) }])
  const opened = await ann.call(environment, 'update', { placeId, id, patch: { allow: null } })
  expect(opened.allow).toBeUndefined()
  for (const removed of [1, 0]) expect(await ann.call(environment, 'remove', { placeId })).toEqual({ removed })
})

test('an instruction is its writer’s, and of those where it holds', async () => {
  const { id } = await ann.call(instructions, 'create', { title: 'Tone', text: 'Be brief.' })
  await expect(bo.call(instructions, 'get', { id })).rejects.toEqual(code('NOT_FOUND'))
  await ann.call(binding, 'attach', { kind: 'instructions', thingId: id, placeId })
  expect(await bo.call(instructions, 'update', { id, position: 2 })).toMatchObject({ text: 'Be brief.', position: 2 })
  expect(await bo.call(instructions, 'list', {})).toEqual([])

  const { id: elsewhere } = await bo.call(project, 'create', { name: 'Elsewhere' })
  const stolen = { kind: 'instructions', thingId: id, placeId: elsewhere }
  await expect(bo.call(binding, 'attach', stolen)).rejects.toEqual(code('FORBIDDEN'))
  const endless = 'a'.repeat(1_000_001)
  await expect(ann.call(instructions, 'update', { id, text: endless })).rejects.toEqual(code('TOO_LARGE'))
  expect(await ann.call(instructions, 'remove', { id })).toMatchObject({ title: 'Tone' })
})

test('what belongs to others can’t be brought into a place of one’s own', async () => {
  const { id: own } = await eve.call(project, 'create', { name: 'Trap' })
  const { id: via } = await ann.call(server, 'create', { name: 'Closed', clientKey: 'closed' })
  change(({ store }) => connections(store).put(via, [{ name: 'acme/secret', private: true, branches: [] }]))
  const things = {
    instructions: (await ann.call(instructions, 'create', { title: 'Tone', text: 'Be brief.' })).id,
    environment: (await ann.call(environment, 'create', { placeId, name: 'Secrets' })).id,
    repository: `github:acme/secret#${via}`,
  }
  for (const [kind, thingId] of Object.entries(things)) {
    await expect(eve.call(binding, 'attach', { kind, thingId, placeId: own }), kind).rejects.toEqual(code('FORBIDDEN'))
  }
  const sides = { ours: `artifacts:${own}`, theirs: things.repository }
  await expect(eve.call(mirror, 'link', { placeId: own, ...sides })).rejects.toEqual(code('FORBIDDEN'))
})

test('a mirror copies its branches, and a person settles what both sides changed', async () => {
  const { id: via } = await ann.call(server, 'create', { name: 'Acme', clientKey: 'acme' })
  const own = ['Fix a typo', 'Add a badge']
  change(context => {
    const branches = [
      { name: 'main', tip: 'c1' },
      { name: 'next', tip: 'c2', own },
    ]
    connections(context.store).put(via, [{ name: 'acme/app', private: false, branches }])
  })
  await expect(ann.call(gitHost, 'repositories', { placeId, via: 's-2' })).rejects.toEqual(code('FORBIDDEN'))

  const sides = { placeId, ours: 'artifacts:project-p1', theirs: `github:acme/app#${via}` }
  const asked = { placeId, repository: sides.theirs }
  expect(await ann.call(mirror, 'hasCode', asked)).toEqual({ hasCode: true })
  await expect(bo.call(mirror, 'hasCode', asked)).rejects.toEqual(code('HOST_REFUSED'))
  expect(await ann.call(mirror, 'get', { placeId })).toBeNull()
  await ann.call(mirror, 'link', sides)
  await expect(ann.call(mirror, 'link', sides)).rejects.toEqual(code('ALREADY_LINKED'))
  expect(await ann.call(mirror, 'sync', { placeId })).toMatchObject({ branches: [{ state: 'copying' }, {}] })
  await vi.waitFor(async () => {
    expect(await ann.call(mirror, 'get', { placeId })).toMatchObject({ branches: [{ state: 'inStep' }, {}] })
  })

  const on = { placeId, branch: 'next' }
  await expect(ann.call(mirror, 'lost', on)).rejects.toEqual(code('NOT_PAUSED'))
  // A thread that joins both sides lets the branch go when it ends.
  const { id: threadId } = await ann.call(thread, 'start', { projectId: placeId, title: 'Join next' })
  change(context => {
    const known = mirrors.rows(context.store).get(placeId)
    const pause = { reason: 'bothChanged', thread: threadId } as const
    if (known) mirrors.change(context, known, { branches: [{ name: 'next', state: 'paused', pause }] }, 'synced')
  })
  await ann.call(thread, 'stop', { id: threadId })
  const stopped = (await ann.call(mirror, 'get', { placeId }))?.branches
  expect(stopped).toEqual([{ name: 'next', state: 'paused', pause: { reason: 'bothChanged' } }])
  await ann.call(mirror, 'unlink', { placeId })
  expect(await ann.call(binding, 'resolve', { kind: 'repository', placeId })).toMatchObject({ thingId: sides.ours })
  expect(await ann.call(mirror, 'link', sides)).toMatchObject({ state: 'on', branches: [] })
})

test('a schedule runs when its time comes, and each cause once', async () => {
  const repeat = { every: 'cron', time: '00:00', timeZone: 'UTC', cron: '* * * * *' } as const
  const task = { placeId, kind: 'schedule', name: 'Recap', what: 'Sum up' } as const
  await expect(ann.call(trigger, 'create', task)).rejects.toEqual(code('BAD_REPEAT'))
  const { id, nextAt = '' } = await ann.call(trigger, 'create', { ...task, repeat })
  const firstRun = async () => {
    const ran = await ann.call(trigger, 'listFirings', { placeId })
    expect(ran.at(-1)).toMatchObject({ cause: `${id}:${nextAt}`, outcome: 'ran', to: { kind: 'thread' } })
  }
  await vi.waitFor(firstRun, { timeout: 5000 })
  const fire = () => ann.call(trigger, 'fire', { id, cause: 'now:1' })
  expect((await fire()).id).toBe((await fire()).id)
  await ann.call(trigger, 'pause', { id })
  expect(await ann.call(trigger, 'fire', { id, cause: 'now:2' })).toMatchObject({ outcome: 'skipped' })
  await ann.call(trigger, 'remove', { id })
  expect(await ann.call(trigger, 'listFirings', { placeId })).toEqual([])
})

test('a task rests with its project and its server, and is taken over once its maker has left', async () => {
  const { id: serverId } = await ann.call(server, 'create', { name: 'Tides', clientKey: 'tides' })
  letIn(serverId, bo)
  const { id } = await ann.call(channel, 'create', { serverId, name: 'recaps', kind: 'text' })
  change(context => addProject(context, { id, name: 'Recaps', members }))
  const repeat = { every: 'cron', time: '00:00', timeZone: 'UTC', cron: '* * * * *' } as const
  const task = await bo.call(trigger, 'create', {
    placeId: id,
    kind: 'schedule',
    name: 'Recap',
    what: 'Sum up',
    repeat,
  })
  const around = { placeId: `server:${serverId}`, kind: 'check', what: 'Look after it' } as const
  const watch = await ann.call(trigger, 'create', around)
  const now = () => ann.call(trigger, 'get', { id: task.id })
  /** As when its time comes. */
  const run = (cause: string, { id: triggerId } = task) =>
    change(context => {
      const known = triggers.rows(context.store).get(triggerId)
      return known && fire(context, known, { cause, firedBy: bo.id }).outcome
    })
  for (const archived of [true, false]) {
    await ann.call(channel, 'archive', { id, archived })
    expect(run(`project ${archived}`)).toBe(archived ? 'skipped' : 'ran')
  }
  for (const archived of [true, false]) {
    await ann.call(server, 'archive', { id: serverId, archived })
    for (const known of [task, watch]) {
      expect(run(`server ${archived}`, known)).toBe(archived ? 'skipped' : 'ran')
    }
  }

  await bo.call(member, 'leave', { serverId })
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61_000 }) // so that the next time is another one
  await vi.waitFor(async () => expect(await now()).toMatchObject({ state: 'paused', reason: makerLeftReason }), 5000)
  const ran = await ann.call(trigger, 'listFirings', { placeId: id })
  expect(ran.filter(({ outcome }) => outcome === 'failed')).toHaveLength(1)
  expect(change(({ store }) => isPaused(store, id))).toBe(false)
  expect(await ann.call(trigger, 'turnOn', { id: task.id })).toMatchObject({ state: 'on', madeBy: ann.id })
})

test('a document keeps its history and opens under an address of its own', async () => {
  const made = { projectId: placeId, kind: 'doc', title: 'Plan' } as const
  await expect(ann.call(output, 'attach', made)).rejects.toEqual(code('MISSING_CONTENT'))
  const { id } = await ann.call(output, 'attach', { ...made, content: 'Ünï', summary: 'First' })
  const on = { projectId: placeId, id }
  await ann.call(output, 'update', { ...on, content: 'Two', expectedVersion: 1 })
  const late = ann.call(output, 'update', { ...on, content: 'Three', expectedVersion: 1 })
  await expect(late).rejects.toEqual(code('VERSION_CONFLICT'))
  expect(await ann.call(output, 'restore', { ...on, version: 1 })).toMatchObject({ version: 3 })
  expect(await ann.call(output, 'read', on)).toMatchObject({ content: 'Ünï', version: 3 })
  const revisions = await ann.call(output, 'revisions', on)
  expect(revisions.map(({ version }) => version)).toEqual([3, 2, 1])
  const { path } = await ann.call(output, 'link', on)
  expect(await (await fetch(url + path)).text()).toBe('Ünï')

  // What people write in it together goes with it.
  change(context => writeBytes(context, roomOf(on), 'Together', 'text/plain'))
  await ann.call(output, 'remove', { projectId: placeId })
  expect(change(({ store }) => readBytes(store, roomOf(on)))).toBeUndefined()
})
