import { useSyncExternalStore } from 'react'
import { z } from '#core/zod.ts'
import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { lookUp } from '#src/lib/look-up.ts'

/** The open page of the settings, and the setting to land on. */
export type SettingsLocation = { readonly page: string; readonly anchor?: string }

type Search = Readonly<Record<string, unknown>>
type Router = {
  readonly state: { readonly location: { readonly search: Search } }
  navigate(target: { readonly to: '.'; readonly search: (previous: Search) => Search }): unknown
  subscribe(event: 'onResolved' | 'onLoad', listener: () => void): Stop
}

/** Names that older links and commands still use. */
const RENAMED: Readonly<Record<string, string>> = { account: 'profile', keybinds: 'shortcuts', window: 'desktop' }

const text = z.string().min(1).optional()
const settingsSearch = z.object({ settings: text, settingsAnchor: text })

const { add: subscribe, tell } = createListeners()
let router: Router | undefined
let stopRouter: readonly Stop[] = []
/** Counts only until there is a router. */
let early: SettingsLocation | undefined
/** The same object as long as the place is the same, so that nothing moves without a reason. */
let last: SettingsLocation | undefined

/** Opens the settings wherever the person is. Each move is a step back for the back button. */
export const openSettings = (page = 'profile', anchor?: string): void =>
  moveTo({ page: normalizeSettingsPage(page), ...(anchor && { anchor }) })

export const closeSettings = (): void => moveTo(undefined)

/** The search of an address that takes the place of another: open settings stay open above it. */
export const keepSettings = ({ settings, settingsAnchor }: z.output<typeof settingsSearch>) => ({
  settings,
  settingsAnchor,
})

/** Nothing while the settings are closed. */
export const useSettingsLocation = (): SettingsLocation | undefined => useSyncExternalStore(subscribe, read)

/** From now on the place stands in the address. */
export function attachSettingsRouter(next: Router | undefined): void {
  for (const stop of stopRouter) stop()
  router = next
  last = undefined
  stopRouter = next ? [next.subscribe('onResolved', tell), next.subscribe('onLoad', tell)] : []
  tell()
}

function moveTo(place: SettingsLocation | undefined) {
  const written = { settings: place?.page, settingsAnchor: place?.anchor }
  if (router) void router.navigate({ to: '.', search: previous => ({ ...previous, ...written }) })
  else early = place
  tell()
}

function read(): SettingsLocation | undefined {
  if (!router) return early
  const { settings, settingsAnchor: anchor } = settingsSearch.safeParse(router.state.location.search).data ?? {}
  const page = settings && normalizeSettingsPage(settings)
  if (!page) last = undefined
  else if (last?.page !== page || last.anchor !== anchor) last = { page, ...(anchor && { anchor }) }
  return last
}

/** Links may lead further than to a page. */
export function normalizeSettingsPage(path: string): string {
  const [page = ''] = path.split('/')
  return lookUp(RENAMED, page) ?? page
}
