import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { binding } from '#modules/binding/contract.ts'
import { capability } from '#modules/capability/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { environment } from '#modules/environment/contract.ts'
import { gitHost } from '#modules/git-host/contract.ts'
import { instructions } from '#modules/instructions/contract.ts'
import { member } from '#modules/member/contract.ts'
import { project } from '#modules/project/contract.ts'
import { server } from '#modules/server/contract.ts'
import { thread } from '#modules/thread/contract.ts'
import { trigger } from '#modules/trigger/contract.ts'
import { triggers } from '../places/triggers.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { call, change, signUp, letIn, post } = await startTestBackend()
const [ann, bo, eve] = [await signUp('ann'), await signUp('bo'), await signUp('eve')]
const { id: serverId, placeId: scopeId } = await ann.call(server, 'create', { name: 'Pier 9', clientKey: 'k' })
letIn(serverId, bo)

const ask = async (path: string, body: object, person = ann) => {
  const answer = await post(path, body, person.token)
  return { status: answer.status, ...((await answer.json()) as { data?: any; error?: any; url?: string }) }
}

const KEY = createHash('sha512').update('t0ken').digest('hex')
const defaults = { coordinator: null, threads: null, effort: { coordinator: null, threads: null }, alwaysPr: true }

test('a project is made, kept as a template, made again from it, copied and taken out', async () => {
  const wanted = { serverId, name: 'Phone app', purpose: 'Find shells', defaults }
  const timeOut = (minutes: number) => ann.call(member, 'timeout', { serverId, memberId: bo.id, minutes })
  await timeOut(10)
  for (const person of [eve, bo]) expect(await ask('/projects/create', wanted, person)).toMatchObject({ status: 403 })
  await timeOut(0)
  const named = { ...wanted, requestId: 'r1' }
  const { groupId: placeId } = (await ask('/projects/create', named)).data
  expect((await ask('/projects/create', named)).data).toEqual({ groupId: placeId })
  expect(await bo.call(project, 'get', { id: placeId })).toMatchObject({ name: 'Phone app' })

  const env = await ann.call(environment, 'create', { placeId, name: 'Node', variables: { MODE: 'test' } })
  await ann.call(binding, 'attach', { kind: 'environment', thingId: env.id, placeId })
  const repeat = { every: 'day', time: '09:00', timeZone: 'UTC' } as const
  await ann.call(trigger, 'create', { placeId, kind: 'schedule', name: 'Recap', what: 'Sum up', repeat })
  const { id } = await ann.call(trigger, 'create', { placeId, kind: 'schedule', name: 'Off', what: 'Wait', repeat })
  await ann.call(trigger, 'pause', { id })
  const yesterday = { every: 'once', time: '09:00', timeZone: 'UTC', date: '2020-01-01' }
  const setup = { triggers: [{ kind: 'schedule', name: 'Late', what: 'Too late', repeat: yesterday }] }
  const late = await ann.call(project, 'saveTemplate', { scopeId, name: 'Late', setup } as never)

  const saved = await ask('/projects/save-template', { projectId: placeId, scopeId, name: 'Apps' })
  expect(saved.data.template.setup).toMatchObject({
    instructions: [{ title: 'Pull requests' }],
    environments: [{ name: 'Node', variables: { MODE: 'test' } }],
    triggers: [{ name: 'Recap', repeat }, { name: 'Off' }],
  })
  const copies = [
    await ask('/projects/from-template', { scopeId, templateId: saved.data.template.id, name: 'Second' }),
    await ask('/projects/clone', { sourceProjectId: placeId, name: 'Third' }),
  ]
  for (const { data } of copies) {
    expect(data.warnings).toEqual([])
    const bundle = await ask('/projects/export', { projectId: data.project.id })
    const triggers = [{ state: 'on' }, { state: 'proposed' }]
    expect(bundle.data).toMatchObject({ schemaVersion: 1, triggers, environments: [{}], cards: [] })
  }
  const warned = await ask('/projects/from-template', { scopeId, templateId: late.id, name: 'Fourth' })
  expect(warned.data.warnings).toEqual([expect.stringContaining('“Late”')])
  const tiny = Array.from({ length: 501 }, () => ({ title: 't', text: 'x', position: 0 }))
  const endless = call(ann.id, project, 'saveTemplate', {
    scopeId,
    name: 'Endless',
    setup: { instructions: tiny },
  } as never)
  const refused = await ask('/projects/from-template', { scopeId, templateId: endless.id, name: 'Fifth' })
  expect(refused.status).toBe(413)
})

test('whoever joins the server works in its projects, until they leave it', async () => {
  const [{ id } = { id: '' }] = await ann.call(project, 'list', {})
  const cy = await signUp('cy')
  const { code } = await ann.call(member, 'makeInvite', { serverId })
  await cy.call(member, 'acceptInvite', { code })
  expect(await cy.call(project, 'get', { id })).toMatchObject({ id })
  await cy.call(member, 'leave', { serverId })
  await expect(cy.call(project, 'get', { id })).rejects.toMatchObject({ code: 'NOT_FOUND' })
})

test('what carries on a private talk is for the same people, and for whoever is picked later', async () => {
  const { id: chat } = await ann.call(directChat, 'open', { members: [{ id: bo.id, kind: 'person' }] })
  const di = await signUp('di')
  letIn(serverId, di)
  const from = { name: 'my chat with bo', channelId: chat, link: '/' }
  const wanted = { serverId, name: 'Chat with bo', purpose: '', defaults, from }
  expect((await ask('/projects/create', wanted, di)).status).toBe(403)
  const { groupId: id } = (await ask('/projects/create', wanted)).data
  const copy = (await ask('/projects/clone', { sourceProjectId: id, name: 'Copy' })).data.project.id
  const listed = async (person: typeof ann) => (await person.call(project, 'list', {})).map(known => known.id)
  expect(await listed(bo)).toEqual(expect.arrayContaining([id, copy]))
  expect(await listed(di)).not.toContain(id)
  expect(await listed(di)).not.toContain(copy)

  const seeing = { scopeId, object: `channel:${id}`, relation: 'can_view_channel', subject: `user:${di.id}` }
  await ann.call(capability, 'grant', seeing)
  expect(await listed(di)).toContain(id)
  expect((await ask('/project-rows/remove', { projectId: id }, di)).status).toBe(403)
})

test('a removed project leaves nothing behind', async () => {
  const { groupId: projectId } = (await ask('/projects/create', { serverId, name: 'Short', purpose: '', defaults }))
    .data
  const { id } = await ann.call(thread, 'start', { projectId, title: 'Begin' })
  // More than one list answers.
  const webhook = { placeId: projectId, kind: 'webhook', what: 'Look', source: { kind: 'webhook', key: KEY } } as const
  for (let count = 0; count < 201; count++) call(ann.id, trigger, 'create', webhook)
  const [attached] = await ann.call(binding, 'list', { placeId: projectId })
  expect((await ask('/project-rows/remove', { projectId }, eve)).status).toBe(403)
  expect((await ask('/project-rows/remove', { projectId, removeStore: true })).data).toEqual({ failed: [], left: [] })
  expect((await ask('/project-rows/remove', { projectId })).status).toBe(404)
  await expect(ann.call(thread, 'get', { id })).rejects.toMatchObject({ code: 'NOT_FOUND' })
  const instruction = ann.call(instructions, 'get', { id: attached?.thingId ?? '' })
  await expect(instruction).rejects.toMatchObject({ code: 'NOT_FOUND' })
  const left = change(({ store }) => [...triggers.rows(store).values()].filter(({ placeId }) => placeId === projectId))
  expect(left).toEqual([])
})

test('GitHub is connected on a page of its own', async () => {
  const repositories = () => ann.call(gitHost, 'repositories', { placeId: scopeId, via: serverId })
  await expect(repositories()).rejects.toMatchObject({ code: 'NOT_CONNECTED' })
  expect((await ask('/api/github-app/setup', { serverId }, bo)).status).toBe(403)
  for (const count of [3, 4]) {
    const { url = '' } = await ask('/api/github-app/setup', { serverId })
    expect(await (await fetch(url, { method: 'POST' })).text()).toContain('GitHub is connected')
    expect((await repositories()).repositories).toHaveLength(count)
  }
})

test('whoever has the token of a webhook fires its trigger', async () => {
  const placeId = (await ann.call(project, 'list', {}))[0]?.id ?? ''
  const source = { kind: 'webhook', key: KEY }
  const { id: triggerId } = await ann.call(trigger, 'create', { placeId, kind: 'webhook', what: 'Look', source })
  for (const token of ['', 'other']) expect((await post('/api/trigger-webhook', { triggerId }, token)).status).toBe(401)
  expect((await post('/api/trigger-webhook', { triggerId }, 't0ken')).status).toBe(200)
  expect(await ann.call(trigger, 'listFirings', { placeId, triggerId })).toMatchObject([{ outcome: 'ran' }])
})
