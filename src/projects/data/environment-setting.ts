import type { Environment } from '#modules/environment/data.ts'
import {
  type EnvironmentForm,
  environmentFormValue,
  environmentPatch,
  type EnvironmentRules,
  noEnvironment,
} from './environment-form.ts'

/** What the settings edit the environment with. */
export type EnvironmentSetting = {
  readonly value: EnvironmentForm
  /** What it isn’t given stays as it is. */
  readonly onSave: (change: Partial<EnvironmentForm>) => Promise<void>
  readonly secrets: readonly HostSecret[]
  readonly onAddSecret: (secret: NewHostSecret) => Promise<void>
  readonly onRemoveSecret: (secretId: string) => Promise<void>
  /** There is no environment yet. */
  readonly none?: { readonly onAdd: () => Promise<void> }
  /** The choice among several. */
  readonly picker?: EnvironmentChoice
  /** Finer rights than those over the whole place. */
  readonly access?: { readonly environment: boolean; readonly secrets: boolean }
}

export type EnvironmentChoice = {
  /** Nothing while the project uses a setup of its own. */
  readonly current?: { readonly id: string; readonly name: string; readonly canEdit: boolean }
  /** Those that "server" owns are shared by all of its projects. */
  readonly options: readonly { readonly id: string; readonly name: string; readonly owner: string }[]
  /** Gets nothing for the project's own setup. */
  readonly onPick: (id: string | undefined) => Promise<void>
  readonly onCreate: (name: string) => Promise<void>
}

export type HostSecret = NonNullable<Environment['hostSecrets']>[number]
export type NewHostSecret = Omit<HostSecret, 'id'> & { readonly value: string }

/** A project's environment, and what changes it. */
export type EnvironmentSource = {
  readonly ready: boolean
  /** The one that holds is a wider place's. The project can have one of its own. */
  readonly heldElsewhere?: boolean
  readonly environment?: Environment
  readonly addEnvironment: () => Promise<void>
  readonly saveEnvironment: (patch: ReturnType<typeof environmentPatch>) => Promise<void>
  readonly addHostSecret: (secret: NewHostSecret) => Promise<void>
  readonly removeHostSecret: (secretId: string) => Promise<void>
}

/** Nothing until it is known whether there is an environment. */
export function environmentSetting(source: EnvironmentSource, rules: EnvironmentRules): EnvironmentSetting | undefined {
  const { ready, heldElsewhere, environment } = source
  if (!ready && !heldElsewhere) return undefined
  const secrets = {
    secrets: environment?.hostSecrets ?? [],
    onAddSecret: source.addHostSecret,
    onRemoveSecret: (secretId: string) => source.removeHostSecret(secretId),
  }
  if (!environment) {
    return { ...secrets, value: noEnvironment, onSave: async () => {}, none: { onAdd: source.addEnvironment } }
  }
  return {
    ...secrets,
    value: environmentFormValue(environment, rules),
    onSave: change => source.saveEnvironment(environmentPatch(change, environment, rules)),
  }
}
