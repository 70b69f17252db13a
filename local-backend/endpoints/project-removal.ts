import { ask } from '#modules/ask/contract.ts'
import { backgroundMessage } from '#modules/background-message/contract.ts'
import { binding } from '#modules/binding/contract.ts'
import { card } from '#modules/card/contract.ts'
import { environment } from '#modules/environment/contract.ts'
import { file } from '#modules/file/contract.ts'
import { gitHost } from '#modules/git-host/contract.ts'
import { health } from '#modules/health/contract.ts'
import { infrastructure } from '#modules/infrastructure/contract.ts'
import { instructions } from '#modules/instructions/contract.ts'
import { memory } from '#modules/memory/contract.ts'
import { mirror } from '#modules/mirror/contract.ts'
import { model } from '#modules/model/contract.ts'
import { output } from '#modules/output/contract.ts'
import { project } from '#modules/project/contract.ts'
import { pullRequest } from '#modules/pull-request/contract.ts'
import { review } from '#modules/review/contract.ts'
import { thread } from '#modules/thread/contract.ts'
import { trigger } from '#modules/trigger/contract.ts'
import { stopCoordinator } from '../actors/coordinator.ts'
import { removeItems } from '../places/inbox.ts'
import { projects } from '../places/projects.ts'
import { canWait } from '../places/work-threads.ts'
import type { MakeChange } from '../server/change.ts'
import type { Call } from '../server/commands.ts'
import { Refusal } from '../server/endpoint.ts'

/** The most that a list answers at once. */
const PART = 200
type Part = { readonly placeId: string; readonly limit: number; readonly before: string | undefined }

type Removal = { readonly userId: string; readonly projectId: string; readonly removeStore: boolean }

/** Takes away everything that a project holds, and the project last. What fails is named, and can be tried again. */
export function removeRows(call: Call, change: MakeChange, { userId, projectId, removeStore }: Removal) {
  const placeId = projectId
  const wholeList = <Row extends { readonly id: string }>(read: (part: Part) => readonly Row[]): readonly Row[] => {
    const rows: Row[] = []
    for (let size = PART; size === PART;) {
      const part = read({ placeId, limit: PART, before: rows.at(-1)?.id })
      rows.push(...part)
      size = part.length
    }
    return rows
  }

  const steps: Readonly<Record<string, () => void>> = {
    'thread.remove'() {
      for (const known of call(userId, thread, 'list', { projectId })) {
        if (canWait(known)) call(userId, thread, 'stop', { id: known.id })
        call(userId, thread, 'remove', { id: known.id })
      }
    },
    'trigger.remove'() {
      for (const { id } of wholeList(part => call(userId, trigger, 'listForPlace', part))) {
        call(userId, trigger, 'remove', { id })
      }
    },
    'pullRequest.remove'() {
      for (const { id } of wholeList(part => call(userId, pullRequest, 'listForPlace', part))) {
        call(userId, review, 'remove', { pullRequestId: id })
        call(userId, pullRequest, 'remove', { id })
      }
    },
    'ask.erase'() {
      for (const { id } of wholeList(part => call(userId, ask, 'listForPlace', { ...part, closed: true }))) {
        call(userId, ask, 'erase', { id })
      }
    },
    'backgroundMessage.erase'() {
      for (const { id } of wholeList(part => call(userId, backgroundMessage, 'listForPlace', part))) {
        call(userId, backgroundMessage, 'erase', { id })
      }
    },
    'card.remove'() {
      for (const { id } of call(userId, card, 'list', { projectId })) call(userId, card, 'remove', { projectId, id })
    },
    'memory.remove'() {
      for (const { name } of call(userId, memory, 'list', { placeId }))
        call(userId, memory, 'remove', { placeId, name })
    },
    'output.remove': () => void call(userId, output, 'remove', { projectId }),
    'file.removeAll': () => void call(userId, file, 'removeAll', { placeId }),
    'environment.remove': () => void call(userId, environment, 'remove', { placeId }),
    'infrastructure.remove': () => void call(userId, infrastructure, 'remove', { placeId }),
    'health.remove': () => void call(userId, health, 'remove', { placeId }),
    'model.remove': () => void call(userId, model, 'remove', { placeId }),
    'mirror.remove': () => void call(userId, mirror, 'remove', { placeId }),
    ...(removeStore && { 'gitHost.removeStore': () => void call(userId, gitHost, 'removeStore', { placeId }) }),
    'binding.detach'() {
      for (const { kind, thingId } of call(userId, binding, 'list', { placeId })) {
        const isOnlyHere = call(userId, binding, 'places', { kind, thingId }).length === 1
        if (kind === 'instructions' && isOnlyHere) call(userId, instructions, 'remove', { id: thingId })
        call(userId, binding, 'detach', { kind, thingId, placeId })
      }
    },
    'inbox.remove': () =>
      change(context => {
        stopCoordinator(context, projectId)
        const people = projects(context.store).get(projectId)?.members ?? []
        for (const { id } of people) removeItems(context, id, projectId)
      }),
  }

  const failed = Object.entries(steps).flatMap(([name, step]) => failureOf(name, step))
  // The project stays as long as something in it is left, so that the rest can still be reached.
  const last = () => {
    call(userId, project, 'retire', { id: projectId })
    call(userId, project, 'remove', { id: projectId })
  }
  return { failed: failed.length > 0 ? failed : failureOf('project.remove', last), left: [] }
}

function failureOf(name: string, step: () => void): string[] {
  try {
    step()
    return []
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return [`${name}: ${error.message}`]
  }
}
