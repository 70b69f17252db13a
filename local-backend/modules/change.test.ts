import { expect, test } from 'vitest'
import { change } from '#modules/change/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn } = await startTestBackend()
const [ann, bo] = [await signUp('ann'), await signUp('bo')]
const { id: serverId, placeId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
letIn(serverId, bo)
const code = (value: string) => expect.objectContaining({ code: value })
const push = (sha: string) => ann.call(change, 'recordPush', { placeId, base: 'main', sha, title: 'Water twice' })

test('a commit lands once, is claimed by one, and is reverted once', async () => {
  const { id } = await push('a1')
  await expect(push('a1')).rejects.toEqual(code('ALREADY_LANDED'))
  const claim = { id, status: 'investigating', summary: 'The pump fails' } as const
  await expect(ann.call(change, 'claimIncident', { ...claim, status: 'fixing' })).rejects.toEqual(
    code('INVALID_TRANSITION'),
  )
  await ann.call(change, 'claimIncident', claim)
  letIn(serverId, bo, ['admin'])
  await expect(bo.call(change, 'claimIncident', claim)).rejects.toEqual(code('ALREADY_CLAIMED'))

  const revert = () => ann.call(change, 'revert', { id, reason: 'Too wet' })
  expect(await revert()).toMatchObject({ state: 'reverted', revertedBy: ann.id, revertReason: 'Too wet' })
  await expect(revert()).rejects.toEqual(code('MOVE_NOT_ALLOWED'))
  const verify = ann.call(change, 'verify', { id, outcome: 'verified', findings: [] })
  await expect(verify).rejects.toEqual(code('ALREADY_REVERTED'))
})

test('a place’s changes are read newest first, a part at a time', async () => {
  const second = await push('b2')
  const before = `${second.landedAt}|${second.id}`
  expect((await bo.call(change, 'listForPlace', { placeId })).map(({ sha }) => sha)).toEqual(['b2', 'a1'])
  expect((await bo.call(change, 'listForPlace', { placeId, before })).map(({ sha }) => sha)).toEqual(['a1'])
})
