import { expect, test } from 'vitest'
import { backgroundMessage } from '#modules/background-message/contract.ts'
import { sendBetween } from '../places/background-messages.ts'
import { addProject } from '../places/projects.ts'
import { setAside, startThread } from '../places/work-threads.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, change } = await startTestBackend()
const ann = await signUp('ann')
const [projectId, thread] = change(context => {
  const members = [{ id: ann.id, kind: 'person' as const, rights: ['read' as const, 'write' as const] }]
  const { id } = addProject(context, { id: 'p', name: 'Shed', members })
  return [id, startThread(context, { projectId: id, title: 'Roof', requestedBy: ann.id })]
})
const to = { kind: 'thread', id: thread.id }
const ends = { from: { kind: 'coordinator', id: projectId }, fromPlace: projectId, to, toPlace: projectId }
const list = () => ann.call(backgroundMessage, 'listForPlace', { placeId: projectId })

test('what is written to a thread that is set aside reaches it when it is back', async () => {
  const heldFor = '2100-01-01T00:00:00.000Z'
  change(context => sendBetween(context, { ...ends, actedFor: ann.id, text: 'Mind the gutter', heldFor }))
  expect(await list()).toMatchObject([{ heldFor }])
  change(context => setAside(context, thread, undefined, ann.id))
  expect((await list())[0]).not.toHaveProperty('heldFor')
  const said = ann.call(backgroundMessage, 'send', { to, text: 'Hello' })
  await expect(said).rejects.toMatchObject({ code: 'NOT_A_SESSION' })
})
