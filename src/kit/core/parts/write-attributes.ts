import { userOwnedAttributes } from './part-attributes.ts'
import { idReferenceAttributes } from './part-ids.ts'
import type { Attributes } from './part.ts'
import { parseStyle } from './style-text.ts'

type Values = ReadonlyMap<string, string>
/** What one writer put onto an element, and what stood there before. */
type Claims = { readonly written: Values; readonly before: Map<string, string> }
type Owners = Map<string, Claims>

const STYLE = 'style:'
const NOTHING: Values = new Map()
const elements = new WeakMap<Element, Owners>()

/**
 * Puts attributes onto an element, in place of those that the same owner wrote before. An id, a name or a title that
 * the page set itself stays.
 */
export function writeAttrs(element: HTMLElement, attributes: Attributes, owner = 'render') {
  const owners = elements.get(element) ?? new Map<string, Claims>()
  const { written, before } = owners.get(owner) ?? { written: NOTHING, before: new Map<string, string>() }
  const given = valuesOf(attributes)
  if (written.size === 0 && given.size === 0) return

  const isFree = (name: string) => !isForeign(element, name, given.get(name), owners, owner)
  const next = new Map([...given].filter(([name]) => isFree(name)))
  for (const [name, value] of written) {
    if (next.has(name) || !isFree(name)) continue
    if (!isShared(owners, owner, name, value)) remove(element, name)
    before.delete(name)
  }
  for (const [name, value] of next) {
    if (name.startsWith(STYLE)) {
      put(element, name, value)
      continue
    }
    const current = element.getAttribute(name)
    if (current !== written.get(name)) remember(before, name, current)
    if (current !== value) put(element, name, value)
  }
  if (next.size > 0) owners.set(owner, { written: next, before })
  else owners.delete(owner)
  elements.set(element, owners)
}

/** Takes an owner's attributes away and puts back what stood there, except where somebody changed them since. */
export function restoreAttrs(element: HTMLElement, owner: string) {
  const owners = elements.get(element)
  const claims = owners?.get(owner)
  if (!owners || !claims) return
  owners.delete(owner)
  for (const [name, value] of claims.written) {
    const isChanged = !name.startsWith(STYLE) && element.getAttribute(name) !== value
    if (isChanged || isShared(owners, owner, name, value)) continue
    const previous = claims.before.get(name)
    if (previous === undefined) remove(element, name)
    else put(element, name, previous)
  }
}

function valuesOf(attributes: Attributes): Values {
  const values = new Map<string, string>()
  for (const [name, value] of Object.entries(attributes)) {
    if (value === null || value === undefined) continue
    if (name !== 'style') values.set(name, value)
    else for (const [property, style] of parseStyle(value)) values.set(STYLE + property, style)
  }
  return values
}

/** Whether what stands there is somebody else's to change. */
function isForeign(element: HTMLElement, name: string, value: string | undefined, owners: Owners, owner: string) {
  if (name !== 'id' && !userOwnedAttributes.has(name)) return false
  const current = element.getAttribute(name)
  if (current === null) return false
  if (name === 'id') {
    const isOwn = owners.get(owner)?.written.get(name) === current
    return !isOwn && (!isKitId(current) || isShared(owners, owner, name, current))
  }
  if (current === value || (name === 'aria-labelledby' && current.split(/\s+/).every(isKitId))) return false
  return ![...owners.values()].some(({ written }) => written.get(name) === current)
}

/** Whether another owner wrote the same value. */
const isShared = (owners: Owners, owner: string, name: string, value: string) =>
  [...owners].some(([other, { written }]) => other !== owner && written.get(name) === value)

const isKitId = (id: string) => id.startsWith('ui-sdk-')

function remember(before: Map<string, string>, name: string, value: string | null) {
  if (name === 'id' || value === null) return before.delete(name)
  if (!idReferenceAttributes.has(name)) return before.set(name, value)
  const ids = value.split(/\s+/).filter(id => id && !isKitId(id))
  return ids.length > 0 ? before.set(name, ids.join(' ')) : before.delete(name)
}

function put(element: HTMLElement, name: string, value: string) {
  if (name.startsWith(STYLE)) return element.style.setProperty(name.slice(STYLE.length), value)
  element.setAttribute(name, value)
  if (name === 'value' && isTextField(element) && element.value !== value) element.value = value
}

function remove(element: HTMLElement, name: string) {
  if (name.startsWith(STYLE)) element.style.removeProperty(name.slice(STYLE.length))
  else element.removeAttribute(name)
}

const isTextField = (element: HTMLElement): element is HTMLInputElement | HTMLTextAreaElement =>
  element.matches('textarea, input:not([type="file"])')
