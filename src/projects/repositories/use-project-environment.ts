import type { Environment } from '#modules/environment/data.ts'
import { bindingRecords } from '#modules/binding/records.ts'
import { environmentRecords } from '#modules/environment/records.ts'
import { parseRepositoryKey } from '#modules/git-host/repository-key.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { addEnvironment } from '#src/conversation/timeline-rows/add-environment.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import type { NewHostSecret } from '../data/environment-setting.ts'
import { type GitHubRepository, linkRepository, REPOSITORY } from './link-repository.ts'

const ENVIRONMENT = 'environment'

/** What a project's threads start from: its environment and its repositories. */
export function useProjectEnvironment(placeId: string) {
  const { commands: bindings } = useRecords(bindingRecords)
  const { commands, collections } = useRecords(environmentRecords)
  const keyed = useKeyed()
  const attached = useRecordsView(bindingRecords, 'list', { placeId })
  const held = useRecordsView(bindingRecords, 'resolve', { kind: ENVIRONMENT, placeId })
  const { data: own, status: ownStatus } = useRows(collections.Environment, { placeId })

  const heldId = held.data?.thingId
  const attachedIds = (attached.data ?? []).filter(({ kind }) => kind === ENVIRONMENT).map(({ thingId }) => thingId)
  const environments = [...new Set([...(heldId ? [heldId] : []), ...attachedIds])].flatMap(
    id => own.find(row => row.id === id) ?? [],
  )
  const [environment] = environments
  const linked = (attached.data ?? [])
    .filter(({ kind }) => kind === REPOSITORY)
    .flatMap(({ thingId }) => {
      const repository = parseRepositoryKey(thingId)
      return repository ? { thingId, ...repository } : []
    })

  const to = (action: string): Environment => {
    if (!environment) throw new Error(`There’s no environment to ${action}.`)
    return environment
  }
  const repository = (thingId: string) => ({ kind: REPOSITORY, thingId, placeId })
  const areRead = attached.status === 'ready' && held.status === 'ready'
  return {
    ready: areRead && (!heldId || environments.length > 0),
    /** The one that holds belongs to a wider place, so nobody can change it here. */
    heldElsewhere: areRead && heldId !== undefined && ownStatus === 'ready' && environments.length === 0,
    ownCode: linked.some(({ host }) => host === 'artifacts'),
    environment,
    environments,
    /** The first is the one that threads work in. */
    repositories: linked.filter(({ host }) => host === 'github'),
    addEnvironment: () => addEnvironment(commands.create, bindings.attach, placeId),
    async saveEnvironment(patch: Parameters<typeof commands.update>[0]['patch']) {
      const { id, placeId: at } = to('change')
      const options = { ...directRequest('environment.save', id), replaces: environment }
      await settleCommand(commands.update({ placeId: at, id, patch }, options))
    },
    async addHostSecret(secret: NewHostSecret) {
      const { id, placeId: at } = to('add a secret to')
      const input = { placeId: at, id, ...secret }
      const send = (key: string) => commands.addSecret(input, directRequest('environment.addSecret', id, key)).settled
      await keyed('secret', send, { sent: input })
    },
    async removeHostSecret(secretId: string) {
      const { id, placeId: at } = to('remove a secret from')
      const input = { placeId: at, id, secretId }
      const send = (key: string) =>
        commands.removeSecret(input, directRequest('environment.removeSecret', id, key)).settled
      // By the same name: then the same secret again is a new one.
      await keyed('secret', send, { sent: input })
    },
    link: (given: GitHubRepository) => linkRepository(bindings, placeId, given),
    async unlink(thingId: string) {
      await settleCommand(bindings.detach(repository(thingId), directRequest('repository.unlink', placeId)))
    },
    async makePrimary(thingId: string) {
      await settleCommand(bindings.promote(repository(thingId), directRequest('repository.promote', placeId)))
    },
  }
}
