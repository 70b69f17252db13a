import { DEV_BACKEND, PRODUCTION_BACKEND } from '#bridge/backend-addresses.ts'

type KnownBackend = {
  readonly label: string
  readonly mark: string
  readonly url: string
  /** Follows the name of the profile folder, so that each backend has its own settings and sign-in. */
  readonly profile: string
  readonly debuggingPort: number
}

export const BACKENDS = {
  dev: { label: 'Dev copy', mark: 'DEV', url: DEV_BACKEND, profile: ' Dev Copy', debuggingPort: 9418 },
  production: { label: 'Production', mark: 'PROD', url: PRODUCTION_BACKEND, profile: ' Dev', debuggingPort: 0 },
} as const satisfies Record<string, KnownBackend>

export type BackendName = keyof typeof BACKENDS

export type BackendChoice = {
  readonly url: string
  /** Missing for an address that isn't one of the known backends. */
  readonly name?: BackendName
  readonly source: 'built' | 'flag' | 'env' | 'saved' | 'default'
}

type Candidates = {
  readonly packaged: boolean
  readonly built: string
  readonly flag?: string
  readonly env?: string
  readonly saved?: string
}

/** Everybody's build has one backend; a developer's build takes the first candidate that names or addresses one. */
export function chooseBackend({ packaged, built, ...candidates }: Candidates): BackendChoice {
  if (packaged) return choice(built, 'built')
  for (const source of ['flag', 'env', 'saved'] as const) {
    const url = addressOf(candidates[source])
    if (url) return choice(url, source)
  }
  return choice(BACKENDS.dev.url, 'default')
}

export const isBackendName = (value: unknown): value is BackendName =>
  typeof value === 'string' && Object.hasOwn(BACKENDS, value)

export const labelOf = ({ name, url }: BackendChoice): string => (name ? BACKENDS[name].label : new URL(url).host)

export const markOf = (backend: BackendChoice): string =>
  backend.name ? BACKENDS[backend.name].mark : labelOf(backend).toUpperCase()

export const profileSuffix = ({ name, url }: BackendChoice): string =>
  name ? BACKENDS[name].profile : ` Dev ${new URL(url).host.replace(/[^\w.-]/g, '_')}`

/** The port at which a developer's tools reach the pages; 0 for none. */
export function debuggingPortOf({ name }: BackendChoice, packaged: boolean, setting = ''): number {
  if (packaged) return 0
  if (/^\d+$/.test(setting) && Number(setting) < 65_536) return Number(setting)
  return name ? BACKENDS[name].debuggingPort : 0
}

function choice(url: string, source: BackendChoice['source']): BackendChoice {
  const name = Object.keys(BACKENDS).find(known => isBackendName(known) && BACKENDS[known].url === url)
  return { url, source, ...(isBackendName(name) && { name }) }
}

function addressOf(candidate = ''): string | undefined {
  const text = candidate.trim()
  if (isBackendName(text)) return BACKENDS[text].url
  return /^https?:\/\//.test(text) && URL.canParse(text) ? text.replace(/\/$/, '') : undefined
}
