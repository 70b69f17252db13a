import { fieldInUse } from '#src/lib/kept-field.ts'
import { writtenField } from '#src/lib/steps.ts'
import { asExploration } from '../components/exploring.ts'
import type { ShownComponent, ShownPart } from '../components/shown-component.ts'
import { isCovered } from '../components/visibility.ts'
import type { AgentPage } from './agent-page.ts'
import { pathOf } from './exploration.ts'
import { openSection } from './open-section.ts'
import { type RevealStep, revealSteps } from './reveal-steps.ts'

const MAX_OPENINGS = 24
const MAX_LABELS = 8

export type Route = readonly RevealStep[]
type Search = {
  /** Whether what is sought is on the page now. */
  readonly isFound: () => boolean
  /** Gets what came into view, with the path to it. */
  readonly collect?: (component: ShownComponent, path: string) => void
  openingsLeft: number
}

/** Opens closed sections one after the other, two deep, and closes each again; gives the ways to what is sought. */
export async function explore(
  page: AgentPage,
  isFound: () => boolean,
  collect?: Search['collect'],
): Promise<readonly Route[]> {
  const routes = await exploreFrom(page, { isFound, collect, openingsLeft: MAX_OPENINGS }, [])
  if (routes.length === 0) page.exploration.isComplete = true
  return routes
}

async function exploreFrom(page: AgentPage, search: Search, route: Route, leftOut?: ReadonlySet<string>) {
  const known = new Set(page.shown().map(({ entry }) => entry.ref))
  const field = writtenField()
  const isFree = ({ parts }: ShownComponent) => !field || !showsField(parts, field)
  const steps = revealSteps(page.shown().filter(isFree), leftOut)
  const found: Route[] = []
  // What only adds to the page disturbs least.
  for (const swaps of [false, true]) {
    for (const step of steps.filter(other => other.swaps === swaps)) {
      if (search.openingsLeft === 0 || page.isCancelled || fieldInUse()) {
        page.exploration.isCut = true
        break
      }
      search.openingsLeft--
      const close = await openSection(page, step, asExploration)
      if (!close) {
        page.exploration.isCut = true
        continue
      }
      try {
        const way = [...route, step]
        noteNews(page, search, way, known)
        if (search.isFound()) found.push(way)
        else if (route.length === 0) found.push(...(await exploreFrom(page, search, way, known)))
      } finally {
        await close()
      }
    }
    if (found.length > 0) break
  }
  return found
}

/** Whether the field lies in what the component shows now, and would go with that. */
function showsField(parts: readonly ShownPart[], field: Element): boolean {
  // Some pages make the panels of their tabs themselves.
  const panels = [...document.querySelectorAll('[role="tabpanel"]')].filter(panel => panel.contains(field))
  const isBeside = (tab: Element) => panels.some(panel => !panel.contains(tab) && panel.parentElement?.contains(tab))
  return parts.some(({ slot, el }) => (slot === 'tab' ? isBeside(el) : slot === 'content' && el.contains(field)))
}

function noteNews(page: AgentPage, { collect }: Search, route: Route, known: ReadonlySet<string>) {
  const { exploration } = page
  const path = pathOf(route)
  const news = page.shown().filter(component => !known.has(component.entry.ref) && !isCovered(component))
  if (news.length === 0) exploration.isCut = true
  const labels = exploration.labels.get(path) ?? new Set()
  for (const component of news) {
    if (component.entry.label) labels.add(component.entry.label)
    collect?.(component, path)
  }
  exploration.labels.set(path, labels)
  exploration.routes.set(path, route)
}

/** What an agent is told when nothing on the page has the name that it used. */
export async function behindClosedText(page: AgentPage): Promise<string> {
  const { exploration } = page
  if (fieldInUse()) return ' What is closed wasn’t opened, since the person is writing.'
  // What can't be opened is of no help either.
  if (!exploration.isComplete) await explore(page, () => false).catch(() => {})
  const paths = [...exploration.labels].flatMap(([path, labels]) => {
    if (labels.size === 0) return []
    const rest = labels.size > MAX_LABELS ? ` and ${labels.size - MAX_LABELS} more` : ''
    return `${path}: ${[...labels].slice(0, MAX_LABELS).join(', ')}${rest}`
  })
  return paths.length > 0 ? ` Behind what is closed: ${paths.join('. ')}.` : ''
}
