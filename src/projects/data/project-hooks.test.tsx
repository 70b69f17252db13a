import { expect, test } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { sampleBot, sampleChannel, sampleProject } from '#modules/testing/sample-rows.ts'
import { makerLeftReason, type Trigger } from '#modules/trigger/data.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { rememberPaused, tasksToResume } from './paused-tasks.ts'
import { useProjectData } from './use-project-data.ts'
import { useProjectInstructions } from './use-project-instructions.ts'

function shownBy<Value>(backend: ReturnType<typeof fakeBackend>, useValue: () => Value) {
  let shown: Value | undefined
  function Screen() {
    shown = useValue()
    return null
  }
  renderWith(backend, <Screen />)
  return () => shown
}

const refuse =
  (code: string, status = 403) =>
  () => {
    throw new RpcError(code, 'No', status)
  }
const at = '2026-11-27T12:05:00.000Z'
const trigger = (id: string, state: Trigger['state'], own: Partial<Trigger> = {}): Trigger => ({
  id,
  placeId: 'p1',
  kind: 'schedule',
  what: 'Look',
  state,
  madeBy: 'me',
  failures: 0,
  createdAt: at,
  updatedAt: at,
  ...own,
})
const answers = {
  'project.get': () => sampleProject('p1', { members: [{ id: 'b1', kind: 'bot', rights: ['write'] }] }),
  'channel.get': () => sampleChannel('p1', { topic: 'Ship it' }),
  'bot.listInPlace': () => ({
    items: [
      sampleBot('b1', { placeId: 'channel:p1', makerId: 'other' }),
      sampleBot('from elsewhere', { makerId: 'other' }),
    ],
  }),
  'trigger.listForPlace': (): readonly Trigger[] => [],
}
const source = { groupId: 'p1', viewerId: 'me', canManageServer: false, fallbackPurpose: 'Old' }
const projectData = (own: Parameters<typeof fakeBackend>[0]) => {
  const backend = fakeBackend({ ...answers, ...own })
  return { backend, project: shownBy(backend, () => useProjectData(source)) }
}

test('a project is told with its goal, its bots and what the viewer may do', async () => {
  const { project } = projectData({})
  await expect.poll(() => project()?.loaded?.team).toEqual([{ id: 'b1', name: 'Scout' }])
  expect(project()?.loaded).toMatchObject({ canEdit: true, canRunWork: true, paused: false, purpose: 'Ship it' })
})

test('a listed member who may only read can’t edit', async () => {
  const members = [{ id: 'me', kind: 'person', rights: ['read'] }] as const
  const { project } = projectData({
    'project.get': () => sampleProject('p1', { members: members.map(member => ({ ...member, rights: ['read'] })) }),
  })
  await expect.poll(() => project()?.loaded?.canEdit).toBe(false)
})

test.each([
  ['gone', 'NOT_FOUND', 404, { loaded: null, error: undefined }],
  ['closed to the viewer', 'FORBIDDEN', 403, { loaded: null, error: undefined }],
  ['out of reach', 'INTERNAL', 500, { loaded: undefined, error: expect.any(Error) }],
])('a project that is %s', async (_, code, status, expected) => {
  const { project } = projectData({ 'project.get': refuse(code, status) })
  await expect.poll(project).toMatchObject(expected)
})

test('one task that was switched off alone can be switched on again', async () => {
  const { project } = projectData({ 'trigger.listForPlace': () => [trigger('a', 'paused'), trigger('b', 'ended')] })
  await expect.poll(() => project()?.loaded).toMatchObject({ paused: true, tasksPaused: false })
})

test('a task whose maker left neither pauses its project nor keeps it from pausing', async () => {
  const left = trigger('a', 'paused', { reason: makerLeftReason })
  const { project } = projectData({ 'trigger.listForPlace': () => [left], 'bot.pause': refuse('NOT_YOURS') })
  await expect.poll(() => project()?.loaded).toMatchObject({ paused: false, hasTasks: false })
  await project()?.setPaused(true)
  await expect.poll(() => project()?.loaded?.paused).toBe(true)
})

test('resuming a project switches on only what its pause had switched off, and bots from elsewhere', async () => {
  const pausedAt = '2026-11-27T12:05:01.000Z'
  let triggers = [trigger('a', 'on'), trigger('b', 'paused'), trigger('c', 'paused', { reason: makerLeftReason })]
  const move = (state: Trigger['state']) => (input: Record<string, unknown>) => {
    triggers = triggers.map(known => (known.id === input['id'] ? { ...known, state, updatedAt: pausedAt } : known))
    return triggers.find(({ id }) => id === input['id'])
  }
  const { backend, project } = projectData({
    'trigger.listForPlace': () => triggers,
    'trigger.pause': move('paused'),
    'trigger.turnOn': move('on'),
    'bot.pause': refuse('NOT_YOURS'),
  })
  await expect.poll(() => project()?.loaded?.team).toHaveLength(1)
  const sent = (name: string) => backend.called().filter(called => called === name).length
  await project()?.setPaused(true)
  await expect.poll(() => project()?.loaded).toMatchObject({ paused: true, tasksPaused: true })
  await project()?.setPaused(false)
  await expect.poll(() => project()?.loaded?.paused).toBe(false)
  expect([sent('trigger.pause'), sent('trigger.turnOn'), sent('bot.pause')]).toEqual([1, 1, 3])
  expect(triggers.map(({ state }) => state)).toEqual(['on', 'paused', 'paused'])

  await project()?.setPaused(true)
  await expect.poll(() => project()?.loaded?.paused).toBe(true)
  move('on')({ id: 'a' }) // a colleague resumes it
  backend.reconnect()
  await expect.poll(() => project()?.loaded?.paused).toBe(false)
})

test('what a pause had missed comes back with the rest, and not what was off before', () => {
  const off = (id: string, seconds: string) => trigger(id, 'paused', { updatedAt: `2026-11-27T12:05:${seconds}.000Z` })
  const [own, first, missed] = [off('own', '00'), off('first', '10'), off('missed', '30')]
  const on = trigger('missed', 'on')
  rememberPaused('p3', [first], [own, trigger('first', 'on'), on])
  rememberPaused('p3', [missed], [own, first, on])
  expect(tasksToResume('p3', [own, first, missed])).toEqual([first, missed])
})

test('what somebody else paused together comes back together', () => {
  const off = (id: string, seconds: string) => trigger(id, 'paused', { updatedAt: `2026-11-27T12:05:${seconds}.000Z` })
  const triggers = [off('alone', '00'), off('a', '30'), off('b', '31'), trigger('on', 'on')]
  expect(tasksToResume('p2', triggers).map(({ id }) => id)).toEqual(['b', 'a'])
})

const instruction = { id: 'i1', title: 'Project instructions', text: 'Be brief', position: 0, createdBy: 'me' }
const instructions = (own: Parameters<typeof fakeBackend>[0]) => {
  const backend = fakeBackend({
    'binding.list': () => [{ kind: 'instructions', thingId: 'i1', placeId: 'p1', attachedBy: 'me', attachedAt: at }],
    'instructions.get': () => ({ ...instruction, createdAt: at, updatedAt: at }),
    'instructions.create': ({ text }) => ({ ...instruction, id: 'i2', text, createdAt: at, updatedAt: at }),
    'instructions.update': ({ id, text }) => ({ ...instruction, id, text, createdAt: at, updatedAt: at }),
    'binding.attach': refuse('ALREADY_ATTACHED', 409),
    ...own,
  })
  const shown = shownBy(backend, () => useProjectInstructions('p1'))
  const writes = () => backend.called().filter(name => !/\.(get|list)$/.test(name))
  return { backend, shown, writes }
}

test('instructions are changed where they are, and made anew when they are gone', async () => {
  const { backend, shown, writes } = instructions({})
  await expect(shown()?.save('Early')).rejects.toThrow('Still loading')
  await expect.poll(() => shown()?.text).toBe('Be brief')
  await shown()?.save(' Longer ')
  expect(backend.inputs()).toContainEqual(expect.objectContaining({ id: 'i1', text: ' Longer ' }))
  backend.answers['instructions.update'] = refuse('NOT_FOUND', 404)
  await shown()?.save('New')
  expect(writes()).toEqual(['instructions.update', 'instructions.update', 'instructions.create', 'binding.attach'])
})

test('what was made and not attached is attached by the next save', async () => {
  const { backend, shown, writes } = instructions({
    'binding.list': () => [],
    'binding.attach': refuse('INTERNAL', 500),
  })
  await expect.poll(() => shown()?.ready).toBe(true)
  await shown()?.save('  ')
  await expect(shown()?.save('New')).rejects.toThrow('couldn’t attach them')
  backend.answers['binding.attach'] = refuse('ALREADY_ATTACHED', 409)
  await shown()?.save('Newer')
  expect(writes()).toEqual(['instructions.create', 'binding.attach', 'instructions.update', 'binding.attach'])
})

test('cleared instructions are only removed once no place reads them', async () => {
  const { backend, shown, writes } = instructions({ 'binding.detach': refuse('FORBIDDEN') })
  await expect.poll(() => shown()?.ready).toBe(true)
  await expect(shown()?.save('')).rejects.toThrow('No')
  backend.answers['binding.detach'] = refuse('NOT_ATTACHED', 404)
  backend.answers['instructions.remove'] = () => ({ ...instruction, createdAt: at, updatedAt: at })
  await shown()?.save('')
  expect(writes()).toEqual(['binding.detach', 'binding.detach', 'instructions.remove'])
})
