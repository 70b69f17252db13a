import { expect, test } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { bindingRecords } from '#modules/binding/records.ts'
import { environmentRecords } from '#modules/environment/records.ts'
import { createRecords } from '#src/records/create-records.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { addEnvironment } from './add-environment.ts'

const at = '2026-05-03T08:00:00.000Z'
const environment = {
  id: 'e1',
  placeId: 'p1',
  key: 'plain',
  name: 'Default',
  setup: '',
  packages: [],
  variables: {},
  secrets: [],
  createdBy: 'u1',
  createdAt: at,
  updatedAt: at,
}

/** Adds it where attaching is refused with a code. */
async function add(code: string) {
  const attach = () => Promise.reject(new RpcError(code, 'No', 409))
  const backend = fakeBackend({ 'environment.create': () => environment, 'binding.attach': attach })
  const { create } = createRecords(environmentRecords, backend).commands
  const { attach: attachThing } = createRecords(bindingRecords, backend).commands
  await addEnvironment(create, attachThing, 'p1')
  return backend.inputs()
}

test('an environment that the place has already is no failure, anything else is', async () => {
  expect(await add('ALREADY_ATTACHED')).toMatchObject([{ key: 'plain' }, { thingId: 'e1' }])
  await expect(add('FORBIDDEN')).rejects.toThrow('The environment wasn’t added. Try again.')
})
