import { pageSingleton } from '#kit/core/input/page-singleton.ts'
import { holdShared, type SharedHolds } from '#kit/behaviours/shared-hold.ts'

const counter = pageSingleton('ui-sdk.anchor-names@1', () => ({ count: 0 }))
const names = new WeakMap<Element, string>()
const holds: SharedHolds<HTMLElement | SVGElement> = new Map()

/** The name under which style declarations find the element as an anchor; no other element of the page has it. */
export function anchorNameOf(anchor: Element): string {
  const name = names.get(anchor) ?? `--ui-anchor-${++counter.count}`
  names.set(anchor, name)
  return name
}

/** Gives the anchor its name, beside those of the page, until all popups at it have let go. */
export const holdAnchorName = (anchor: HTMLElement | SVGElement): (() => void) =>
  holdShared(holds, anchor, () => {
    writeAnchorName(anchor)
    return () => removeAnchorName(anchor)
  })

/** Writes the name again where the page wrote the anchor's styles anew. */
export function writeAnchorName(anchor: HTMLElement | SVGElement) {
  const name = anchorNameOf(anchor)
  if (ownNames(anchor).includes(name)) return
  const names = getComputedStyle(anchor).getPropertyValue('anchor-name').split(', ')
  anchor.style.setProperty('anchor-name', [...names.filter(other => other && other !== 'none'), name].join(', '))
}

function removeAnchorName(anchor: HTMLElement | SVGElement) {
  const name = anchorNameOf(anchor)
  const names = ownNames(anchor)
  if (!names.includes(name)) return
  anchor.style.setProperty('anchor-name', names.filter(other => other !== name).join(', '))
  if (anchor.style.length === 0) anchor.removeAttribute('style')
}

const ownNames = (anchor: HTMLElement | SVGElement) => anchor.style.getPropertyValue('anchor-name').split(', ')
