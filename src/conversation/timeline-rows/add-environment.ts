import { randomId } from '#core/random-id.ts'
import type { bindingRecords } from '#modules/binding/records.ts'
import type { environmentRecords } from '#modules/environment/records.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import type { Records } from '#src/records/create-records.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'

type EnvironmentCommands = Records<typeof environmentRecords.contract, typeof environmentRecords.spec>['commands']
type BindingCommands = Records<typeof bindingRecords.contract, typeof bindingRecords.spec>['commands']

/** An environment's key is unique in its place, so a second try finds the one that is there. */
const KEY = 'plain'

/** Gives a place its default environment. */
export async function addEnvironment(
  create: EnvironmentCommands['create'],
  attach: BindingCommands['attach'],
  placeId: string,
): Promise<void> {
  const key = randomId()
  const way = (step: string) => directRequest('environment.add', placeId, `${key}:${step}`)
  const made = await create({ placeId, name: 'Default', key: KEY }, way('create')).result
  if (!made.ok) throw notAdded(made.error)
  const attached = await attach({ kind: 'environment', thingId: made.value.id, placeId }, way('attach')).result
  if (!attached.ok && errorCodeOf(attached.error) !== 'ALREADY_ATTACHED') throw notAdded(attached.error)
}

const notAdded = (cause: Error) => new Error('The environment wasn’t added. Try again.', { cause })
