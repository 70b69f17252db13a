import { binding } from '#modules/binding/contract.ts'
import { card } from '#modules/card/contract.ts'
import { environment } from '#modules/environment/contract.ts'
import { instructions } from '#modules/instructions/contract.ts'
import { memory } from '#modules/memory/contract.ts'
import { model } from '#modules/model/contract.ts'
import type { Project } from '#modules/project/data.ts'
import type { TemplateSetup } from '#modules/project/template-setup.ts'
import { trigger } from '#modules/trigger/contract.ts'
import type { Trigger } from '#modules/trigger/data.ts'
import type { Call } from '../server/commands.ts'
import { Refusal } from '../server/endpoint.ts'

type Place = { readonly userId: string; readonly placeId: string }
type Copied = TemplateSetup['triggers'][number]['kind']

const COPIED: readonly string[] = ['schedule', 'change', 'check', 'github'] satisfies Copied[]
const isCopied = (known: Trigger): known is Trigger & { kind: Copied } =>
  COPIED.includes(known.kind) && known.state !== 'ended' && known.state !== 'stopped'

/** What a project starts its work with, as a template or a copy takes it over: never the value of a secret. */
export function setupOf(call: Call, at: Place): TemplateSetup {
  const { environments, models, triggers, ...rest } = partsOf(call, at)
  return {
    instructions: rest.instructions,
    // What is paused runs in a copy only once somebody there says so.
    triggers: triggers.filter(isCopied).map(({ state, ...fields }) => ({ ...fields, proposed: state !== 'on' })),
    environments,
    models,
  }
}

/** Everything that a person can take away from a project. */
export function exportOf(
  call: Call,
  { userId, placeId }: Place,
  { id, name, slug, state, createdAt, updatedAt }: Project,
) {
  const entries = call(userId, memory, 'list', { placeId })
  return {
    schemaVersion: 1,
    exportedAt: new Date().toISOString(),
    project: { id, name, slug, state, createdAt, updatedAt },
    memory: entries.map(entry => call(userId, memory, 'read', { placeId, name: entry.name })),
    cards: call(userId, card, 'list', { projectId: placeId }),
    ...partsOf(call, { userId, placeId }),
  }
}

function partsOf(call: Call, { userId, placeId }: Place) {
  const attached = call(userId, binding, 'list', { placeId }).reverse()
  const idsOf = (kind: string) => attached.flatMap(row => (row.kind === kind ? row.thingId : []))
  return {
    instructions: idsOf('instructions').flatMap(id => ifThere(() => call(userId, instructions, 'get', { id }))),
    triggers: call(userId, trigger, 'listForPlace', { placeId, limit: 200 }).reverse(),
    environments: idsOf('environment').flatMap(id => ifThere(() => call(userId, environment, 'get', { placeId, id }))),
    models: call(userId, model, 'stepsAt', { placeId }),
  }
}

/** What was attached may be gone. */
function ifThere<Value>(read: () => Value): Value | [] {
  try {
    return read()
  } catch (error) {
    if (error instanceof Refusal) return []
    throw error
  }
}

/** Gives a new project what it starts with. What can't be made is left out, and told. */
export function applySetup(call: Call, { userId, placeId }: Place, setup: TemplateSetup): string[] {
  const warnings: string[] = []
  const attempt = (what: string, make: () => void) => {
    try {
      make()
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      warnings.push(`${what} wasn’t copied: ${error.message}`)
    }
  }
  const attach = (kind: string, thingId: string) => call(userId, binding, 'attach', { kind, thingId, placeId })

  for (const fields of setup.instructions) {
    attempt(`“${fields.title}”`, () => attach('instructions', call(userId, instructions, 'create', fields).id))
  }
  for (const fields of setup.environments) {
    const make = () => call(userId, environment, 'create', { ...fields, placeId })
    attempt(`The environment “${fields.name}”`, () => attach('environment', make().id))
  }
  for (const fields of setup.triggers) {
    attempt(`“${fields.name ?? fields.what}”`, () => call(userId, trigger, 'create', { ...fields, placeId }))
  }
  for (const { step, model: id, effort } of setup.models) {
    attempt(`The model ${id}`, () => call(userId, model, 'setStep', { placeId, step, model: id, effort }))
  }
  return warnings
}
