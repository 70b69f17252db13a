/** A project's environment as its settings show it. */
export type EnvironmentForm = {
  /** "none" still reaches the repositories' host. */
  readonly network: 'full' | 'limited' | 'none'
  readonly packageManagers: boolean
  /** Hosts, a few of them for all below one: "*.example.com". */
  readonly domains: readonly string[]
  /** A line for each, "KEY=value". */
  readonly variables: string
  readonly setup: string
}

export type HostSecret = {
  readonly id: string
  readonly name: string
  readonly hosts: readonly string[]
  readonly header: string
  readonly prefix: string
}
export type NewHostSecret = Omit<HostSecret, 'id'> & { readonly value: string }

/** What the settings edit the environment with. */
export type EnvironmentSetting = {
  readonly value: EnvironmentForm
  /** Saves one change at a time. */
  readonly onSave: (change: Partial<EnvironmentForm>) => Promise<void>
  readonly secrets: readonly HostSecret[]
  readonly onAddSecret: (secret: NewHostSecret) => Promise<void>
  readonly onRemoveSecret: (secretId: string) => Promise<void>
  /** There is no environment yet. */
  readonly none?: { readonly onAdd?: () => Promise<void> }
}
