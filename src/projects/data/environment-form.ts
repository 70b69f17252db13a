import type { Environment } from '#modules/environment/data.ts'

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

type Fields = Pick<Environment, 'allow' | 'variables' | 'setup'>
type Parse = (text: string) => Readonly<Record<string, string>>
/** How variables are read, and which hosts the package managers need. */
export type EnvironmentRules = { readonly parseVariables: Parse; readonly registryHosts: readonly string[] }

export const noEnvironment: EnvironmentForm = {
  network: 'full',
  packageManagers: true,
  domains: [],
  variables: '',
  setup: '',
}

export const environmentFormValue = (
  { allow, variables, setup }: Fields,
  rules: EnvironmentRules,
): EnvironmentForm => ({
  ...networkOf(allow, rules.registryHosts),
  variables: Object.entries(variables)
    .map(([name, value]) => variableLine(name, value, rules.parseVariables))
    .join('\n'),
  setup,
})

function networkOf(allow: Fields['allow'], registryHosts: readonly string[]) {
  if (!allow) return { network: 'full', packageManagers: true, domains: [] } as const
  if (allow.length === 0) return { network: 'none', packageManagers: false, domains: [] } as const
  const packageManagers = registryHosts.every(host => allow.includes(host))
  const domains = packageManagers ? allow.filter(host => !registryHosts.includes(host)) : allow
  return { network: 'limited', packageManagers, domains } as const
}

/** Quoted only when it couldn't be read back otherwise. */
function variableLine(name: string, value: string, parse: Parse): string {
  const line = `${name}=${value}`
  const read = parse(line)
  if (Object.keys(read).length === 1 && read[name] === value) return line
  const quoted = value.replace(/["\\]/g, '\\$&').replaceAll('\n', '\\n')
  return `${name}="${quoted}"`
}

/** What a change of the form changes in the environment. */
export function environmentPatch(change: Partial<EnvironmentForm>, environment: Fields, rules: EnvironmentRules) {
  const { variables, setup } = change
  return {
    ...(variables !== undefined && { variables: readVariables(variables, environment, rules.parseVariables) }),
    ...(setup !== undefined && { setup }),
    ...(changesNetwork(change) && { allow: allowOf(change, environment, rules.registryHosts) }),
  }
}

/** Variables with names that can't be written as a line stay as they are. */
function readVariables(text: string, { variables }: Fields, parse: Parse): Record<string, string> {
  const unreadable = Object.entries(variables).filter(([name]) => !Object.hasOwn(parse(`${name}=1`), name))
  return { ...Object.fromEntries(unreadable), ...parse(text) }
}

const changesNetwork = (change: Partial<EnvironmentForm>) =>
  change.network !== undefined || change.packageManagers !== undefined || change.domains !== undefined

/** Null reaches every host. */
function allowOf(change: Partial<EnvironmentForm>, { allow }: Fields, registryHosts: readonly string[]) {
  const current = networkOf(allow, registryHosts)
  const network = change.network ?? current.network
  if (network === 'full') return null
  if (network === 'none') return []
  const withPackages = change.packageManagers ?? (current.network !== 'limited' || current.packageManagers)
  return [...new Set([...(change.domains ?? current.domains), ...(withPackages ? registryHosts : [])])]
}
