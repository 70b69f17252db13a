import type { ShownComponent } from '../components/shown-component.ts'
import { isCovered } from '../components/visibility.ts'
import { AgentError, isNotFound, notFound, NotFoundError } from './agent-error.ts'
import type { AgentPage } from './agent-page.ts'
import { pathOf } from './exploration.ts'
import { explore, type Route } from './explore.ts'
import { findComponent, type Purpose } from './find-component.ts'
import { openSection } from './open-section.ts'
import { isPageLoading, MAX_LOADING_WAITS } from './loading.ts'
import { componentsAt, holdsEvery, isWithin, type SectionPath, sectionPath, splitsOf } from './section-path.ts'
import { isSameName } from './words.ts'

/** Finds the component that the name means, also behind closed sections: what it opens on the way there stays open. */
export async function resolveComponent(page: AgentPage, name: string, purpose: Purpose = {}): Promise<ShownComponent> {
  let missing = findOnPage(page, name, purpose)
  if (isNotFound(missing) && isPageLoading()) {
    await page.waitWhile(
      () => isPageLoading() && findOnPage(page, name, purpose) instanceof AgentError,
      MAX_LOADING_WAITS,
    )
    missing = findOnPage(page, name, purpose)
  }
  if (!(missing instanceof AgentError)) return missing

  const path = sectionPath(name)
  const label = path?.label ?? name
  const reachable = () => inPlace(page.shown(), path).filter(component => !isCovered(component))
  const routes = await explore(page, () => !(attempt(label, reachable(), purpose) instanceof AgentError))
  const [route] = routes
  if (route && routes.length > 1) throw inSeveralPlaces(label, routes)
  if (route) {
    await follow(page, route)
    return findComponent(label, reachable(), purpose)
  }
  if (path) throw notFound(`No "${label}" in a section or tab named like "${path.place}".`)
  const behind = await findBySplit(page, name, purpose)
  if (behind) return behind
  throw missing instanceof NotFoundError && !page.exploration.isCut ? notFound(missing.short) : missing
}

/** The same without opening anything; gives the error that says what there is instead. */
export function findOnPage(page: AgentPage, name: string, purpose: Purpose = {}): ShownComponent | AgentError {
  const path = sectionPath(name)
  const shown = page.shown()
  // A label may hold the sign that parts sections.
  const whole = attempt(name, path ? shown.filter(({ entry }) => isSameName(entry.label, name)) : shown, purpose)
  if (!(whole instanceof AgentError)) return whole
  if (path) {
    const found = attempt(path.label, inPlace(shown, path), purpose)
    return found instanceof AgentError ? whole : found
  }
  const [split, ...others] = shownSplits(splitsOf(name), shown)
  if (!split || others.length > 0) return whole
  return findComponent(split.label, componentsAt(split, shown), purpose)
}

const inPlace = (shown: readonly ShownComponent[], path: SectionPath | undefined): readonly ShownComponent[] =>
  path ? shown.filter(component => isWithin(component, path.place, shown)) : shown

/** The component, or the error that says that there is none; other errors end the search. */
function attempt(name: string, candidates: readonly ShownComponent[], purpose: Purpose): ShownComponent | AgentError {
  try {
    return findComponent(name, candidates, purpose)
  } catch (error) {
    if (isNotFound(error)) return error
    throw error
  }
}

async function follow(page: AgentPage, route: Route) {
  for (const step of route) await openSection(page, step)
}

/** The ways to read the name as a place and a label that are on the page. */
const shownSplits = (splits: readonly SectionPath[], shown: readonly ShownComponent[]): readonly SectionPath[] =>
  splits.filter(split => componentsAt(split, shown).some(component => !isCovered(component)))

/** The same for what was found behind closed sections, which are opened then. */
async function findBySplit(page: AgentPage, name: string, purpose: Purpose): Promise<ShownComponent | undefined> {
  const splits = splitsOf(name)
  const direct = shownSplits(splits, page.shown())
  const behind = splits.flatMap(split => {
    const route = direct.includes(split) ? undefined : routeTo(page, split)
    return route ? { ...split, route } : []
  })
  const [split, ...others] = [...direct.map(shown => ({ ...shown, route: [] })), ...behind]
  if (!split || others.length > 0) return undefined
  const before = new Set(split.route.length > 0 ? page.shown().map(({ entry }) => entry.ref) : [])
  await follow(page, split.route)
  const candidates = componentsAt(split, page.shown()).filter(({ entry }) => !before.has(entry.ref))
  return findComponent(split.label, candidates, purpose)
}

function routeTo({ exploration }: AgentPage, { place, label }: SectionPath): Route | undefined {
  for (const [path, labels] of exploration.labels) {
    if (holdsEvery(path, place) && [...labels].some(other => isSameName(other, label)))
      return exploration.routes.get(path)
  }
  return undefined
}

function inSeveralPlaces(label: string, routes: readonly Route[]) {
  const last = routes[0]?.at(-1)?.item.label
  return new AgentError(
    `"${label}" is in ${routes.length} closed sections: ${routes.map(pathOf).join(', ')}. ` +
      `Put the one you mean first, like "${last} > ${label}".`,
  )
}
