import { valueStore } from '#src/lib/value-store.ts'
import { backendAddress } from '../backend-address.ts'
import { flagKeys, initialFlags, type FlagKey, type RemoteFlags } from './flag-catalogue.ts'
import { flagQuery, flagShareUrl, parseFlagParam } from './flag-links.ts'
import { mergeFlags, OVERRIDES_KEY, readOverrides, storeOverrides, type FlagOverrides } from './flag-overrides.ts'

const MAX_ERRORS = 20
const MAX_ERROR_CHARS = 400

type RecentError = { readonly at: string; readonly kind: 'error' | 'rejection'; readonly message: string }

/** What a developer copies into a report. */
export type FlagInspection = ReturnType<typeof inspect>

/** For the browser's console. */
type Devtools = typeof devtools
declare global {
  var __ZUL_DEVTOOLS__: Devtools | undefined
}

export const overrides = valueStore<FlagOverrides>(readOverrides())
export const isDevToolsOpen = valueStore(false)
/** The latest answer that any screen got. */
let latest: RemoteFlags = initialFlags
let hasStarted = false
let recentErrors: readonly RecentError[] = []

export const isDevelopment = ({ environment }: Pick<RemoteFlags, 'environment'> = latest): boolean =>
  import.meta.env.DEV || environment === 'development'

export function takeFlags(flags: RemoteFlags): void {
  latest = flags
  startDevFlags()
  installDevtoolsGlobal()
}

export function setOverride(key: FlagKey, value: boolean | null): void {
  const { [key]: _, ...others } = overrides.get()
  changeOverrides(value === null ? others : { ...others, [key]: value })
}
export const resetOverrides = (): void => changeOverrides({})

function changeOverrides(next: FlagOverrides) {
  if (!isDevelopment()) return
  storeOverrides(next)
  overrides.set(next)
}

/** They can be closed at any time, but opened only in development. */
export const setDevToolsOpen = (open: boolean): void => isDevToolsOpen.set(open && isDevelopment())

export const shareUrl = (): string => flagShareUrl(location.href, overrides.get())

export function inspect(flags = latest) {
  const isDev = isDevelopment(flags)
  const own = isDev ? overrides.get() : {}
  return {
    environment: isDev ? ('development' as const) : ('production' as const),
    backend: backendAddress('') || location.origin,
    route: location.hash.startsWith('#/') ? location.hash : location.pathname + location.search,
    overrideCount: Object.keys(own).length,
    flags: mergeFlags(flags.flags, own),
    recentErrors: [...recentErrors],
  }
}

const devtools = {
  getFlags: () => mergeFlags(latest.flags, overrides.get()),
  setFlag: setOverride,
  setFlags(values: Readonly<Partial<Record<FlagKey, boolean | null>>>) {
    for (const key of flagKeys) if (values[key] !== undefined) setOverride(key, values[key])
  },
  resetFlags: resetOverrides,
  open: () => setDevToolsOpen(true),
  close: () => setDevToolsOpen(false),
  shareUrl,
  inspect: () => inspect(),
}

export function installDevtoolsGlobal(): void {
  if (isDevelopment()) globalThis.__ZUL_DEVTOOLS__ = devtools
  else delete globalThis.__ZUL_DEVTOOLS__
}

/** Once for a page, and only in development. */
export function startDevFlags(): void {
  if (hasStarted || !isDevelopment()) return
  hasStarted = true
  const { reset, overrides: linked } = parseFlagParam(flagQuery(location))
  if (reset || Object.keys(linked).length > 0) changeOverrides(reset ? linked : { ...overrides.get(), ...linked })

  window.addEventListener('storage', ({ key }) => {
    if (key === OVERRIDES_KEY) overrides.set(readOverrides())
  })
  window.addEventListener('keydown', event => {
    if (!(event.metaKey || event.ctrlKey) || !event.shiftKey || event.key.toLowerCase() !== 'd') return
    event.preventDefault()
    setDevToolsOpen(!isDevToolsOpen.get())
  })
  window.addEventListener('error', ({ message }) => noteError('error', message || 'Unhandled window error'))
  window.addEventListener('unhandledrejection', ({ reason }: PromiseRejectionEvent) => {
    const message: unknown = Object(reason).message
    noteError('rejection', typeof message === 'string' ? message : String(reason))
  })
}

function noteError(kind: RecentError['kind'], message: string) {
  const error = { at: new Date().toISOString(), kind, message: message.slice(0, MAX_ERROR_CHARS) }
  recentErrors = [...recentErrors, error].slice(-MAX_ERRORS)
}
