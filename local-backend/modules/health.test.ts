import { expect, test } from 'vitest'
import { health } from '#modules/health/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp } = await startTestBackend()
const ann = await signUp('ann')
const { placeId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })

const error = { placeId, source: 'worker', fingerprint: 'pump', title: 'The pump fails', summary: 'No water' } as const
const pulse = (status: 'healthy' | 'failing', failed?: string) => {
  const checks = failed ? [{ name: 'Pump', kind: 'http' as const, ok: false, fingerprint: failed }] : []
  return ann.call(health, 'recordPulse', { placeId, cause: 'timer', status, summary: status, checks })
}
const statuses = async () =>
  (await ann.call(health, 'listIncidents', { placeId })).items.map(({ fingerprint, status }) => [fingerprint, status])

test('reports of one trouble are one incident, which two green pulses resolve', async () => {
  expect(await ann.call(health, 'reportError', error)).toMatchObject({ isNew: true, shouldWakeSre: true })
  const again = await ann.call(health, 'reportError', error)
  expect(again).toMatchObject({ isNew: false, shouldWakeSre: false, incident: { occurrences: 2, severity: 'high' } })

  await pulse('failing', 'hose')
  await pulse('healthy')
  await pulse('healthy', 'hose')
  expect(await statuses()).toEqual([
    ['hose', 'open'],
    ['pump', 'resolved'],
  ])
  expect(await ann.call(health, 'reportError', error)).toMatchObject({ isNew: false, incident: { status: 'open' } })
  expect(await ann.call(health, 'telemetry', { placeId })).toMatchObject({ staleMinutes: 0, openIncidents: 2 })
})

test('a person takes an incident on and resolves it; only a new report brings it back', async () => {
  const { items } = await ann.call(health, 'listIncidents', { placeId, status: 'open', limit: 1 })
  const id = items[0]?.id ?? ''
  const claim = { placeId, id, status: 'investigating', claimedBy: ann.id } as const
  expect(await ann.call(health, 'updateIncident', claim)).toMatchObject({ claimedBy: ann.id })
  await ann.call(health, 'updateIncident', { placeId, id, status: 'resolved' })
  const { items: first } = await ann.call(health, 'listIncidents', { placeId, limit: 1 })
  expect(first).toMatchObject([{ status: 'open' }])
  await expect(ann.call(health, 'updateIncident', claim)).rejects.toMatchObject({ code: 'INVALID_TRANSITION' })
  expect(await ann.call(health, 'remove', { placeId })).toEqual({ placeId, pulses: 3, incidents: 2 })
})
