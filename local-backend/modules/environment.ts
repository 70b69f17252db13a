import { environment } from '#modules/environment/contract.ts'
import type { Environment } from '#modules/environment/data.ts'
import { guardAttaching } from '../places/bindings.ts'
import { recordsOf } from '../records/records.ts'
import { defineHandlers } from '../server/handlers.ts'

export const environments = recordsOf(environment, 'Environment', { once: ['placeId', 'key'], newestBy: 'updatedAt' })
const machineUses = recordsOf(environment, 'MachineUse')

// Threads work with its secrets wherever it is attached.
guardAttaching('environment', (context, id) => {
  const known = environments.rows(context.store).get(id)
  if (known) environments.check(known, context)
})

export const environmentModule = defineHandlers(environment, {
  create: environments.create(({ setup = '', packages = [], variables = {}, secrets = [] }: Partial<Environment>) => ({
    setup,
    packages,
    variables,
    secrets,
  })),

  update: environments.update(),

  // The value isn't part of the record, so it isn't kept: nothing runs here that would send it.
  addSecret({ placeId, id, ...secret }, context) {
    const known = environments.get({ placeId, id }, context)
    const hostSecrets = [...(known.hostSecrets ?? []), { ...secret, id: context.newId() }]
    return environments.change(context, known, { hostSecrets })
  },

  removeSecret({ placeId, id, secretId }, context) {
    const known = environments.get({ placeId, id }, context)
    const hostSecrets = known.hostSecrets?.filter(secret => secret.id !== secretId)
    return environments.change(context, known, { hostSecrets })
  },

  recordMachineUse: machineUses.create(),
  listMachineUses: machineUses.list,
  get: environments.get,
  list: environments.list,

  remove(input, context) {
    const gone = [environments.remove(input, context), machineUses.remove(input, context)]
    return { removed: gone.reduce((sum, { removed }) => sum + removed, 0) }
  },
})
