import type { FollowScroll } from './follow-messages.ts'

const MAX_AREAS = 12
/** An area that moves no further has nothing to show. */
const MIN_WAY = 4

const NAMED = '[data-follow-scroll], [role="log"], [data-slot="scroll-area-viewport"]'
const STAYS_HERE = '[data-agent-hidden], [data-follow-ignore]'
const LANDMARKS = '[id^="message-"], [data-card]'

/** How far the areas of the page are scrolled. */
export function captureFollowScrolls(): readonly FollowScroll[] {
  const states = new Map<string, FollowScroll>()
  for (const element of document.querySelectorAll(`${NAMED}, main`)) {
    const state = followScrollState(element)
    if (state && !states.has(state.target)) states.set(state.target, state)
    if (states.size === MAX_AREAS) break
  }
  return [...states.values()]
}

export function followScrollState(element: unknown): FollowScroll | undefined {
  if (!(element instanceof HTMLElement) || element.closest(STAYS_HERE)) return undefined
  const target = followScrollTarget(element)
  const { x, y } = waysOf(element)
  if (target === undefined || !canScroll(element)) return undefined
  const anchor = anchorOf(element)
  return {
    target,
    ratioY: shareOf(element.scrollTop, y),
    ...(x > 0 && { ratioX: shareOf(element.scrollLeft, x) }),
    ...(anchor && { anchor }),
  }
}

/** False when the page has no such area. */
export function applyFollowScroll({ target, ratioY, ratioX, anchor }: FollowScroll): boolean {
  const area = findArea(target)
  if (!area) return false
  const landmark = anchor === undefined ? undefined : findLandmark(area, anchor)
  if (landmark) {
    landmark.scrollIntoView({ block: 'start', inline: 'nearest', behavior: 'instant' })
    return true
  }
  const { x, y } = waysOf(area)
  area.scrollTo({
    behavior: 'instant',
    ...(y > 0 && { top: Math.round(ratioY * y) }),
    ...(x > 0 && ratioX !== undefined && { left: Math.round(ratioX * x) }),
  })
  return true
}

/** The name by which followers find the area on their own page. */
function followScrollTarget(element: Element): string | undefined {
  const own = element.getAttribute('data-follow-scroll')
  if (own) return `follow:${own}`
  const label = element.closest('[aria-label]')?.getAttribute('aria-label')
  const withLabel = (name: string) => (label ? `${name}:${label}` : name)
  if (element.getAttribute('role') === 'log') return withLabel('log')
  const slot = element.getAttribute('data-slot')
  if (slot) return withLabel(`slot:${slot}`)
  if (label) return `label:${label}`
  return element.matches('main') ? 'main' : undefined
}

function findArea(target: string): HTMLElement | undefined {
  const areas = document.querySelectorAll<HTMLElement>(`${NAMED}, [aria-label], main`)
  const isOwn = target.startsWith('follow:')
  return Array.from(areas).find(
    area => !area.closest(STAYS_HERE) && followScrollTarget(area) === target && (isOwn || canScroll(area)),
  )
}

const waysOf = ({ scrollWidth, clientWidth, scrollHeight, clientHeight }: Element) => ({
  x: scrollWidth - clientWidth,
  y: scrollHeight - clientHeight,
})

function canScroll(element: Element): boolean {
  const { x, y } = waysOf(element)
  return x > MIN_WAY || y > MIN_WAY
}

const shareOf = (offset: number, way: number): number =>
  way <= 0 ? 0 : Math.round(Math.min(1, Math.max(0, offset / way)) * 1000) / 1000

/** The message or card at the top of what the area shows. */
function anchorOf(area: Element): string | undefined {
  const box = area.getBoundingClientRect()
  if (box.height === 0) return undefined
  let nearest: { readonly element: Element; readonly distance: number } | undefined
  for (const element of area.querySelectorAll(LANDMARKS)) {
    const { top, bottom } = element.getBoundingClientRect()
    const distance = Math.abs(top - box.top)
    if (bottom > box.top && top < box.bottom && (!nearest || distance < nearest.distance))
      nearest = { element, distance }
  }
  if (!nearest) return undefined
  const { id } = nearest.element
  return id.startsWith('message-') ? `id:${id}` : `card:${nearest.element.getAttribute('data-card')}`
}

function findLandmark(area: Element, anchor: string): Element | undefined {
  const [, kind, name = ''] = /^(id|card):(.*)$/s.exec(anchor) ?? []
  if (!kind) return undefined
  const found = area.querySelector(kind === 'id' ? `[id="${CSS.escape(name)}"]` : `[data-card="${CSS.escape(name)}"]`)
  return found ?? undefined
}
