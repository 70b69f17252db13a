import { holdsComponent, type ShownComponent } from '../components/shown-component.ts'
import { isKind } from './find-component.ts'
import { holdsWords, isSameName } from './words.ts'

/** A name that says where the component is, such as "Billing > Auto renew". */
export type SectionPath = { readonly place: string; readonly label: string }

export function sectionPath(name: string): SectionPath | undefined {
  const pieces = name.split('>').map(piece => piece.trim())
  const label = pieces.pop() ?? ''
  const place = pieces.join(' > ')
  return label && holdsWords(place, place) ? { place, label } : undefined
}

/** Whether the component lies in a section, or inside another component, that the place names. */
export function isWithin(component: ShownComponent, place: string, shown: readonly ShownComponent[]): boolean {
  if (holdsEvery(component.entry.sections.join(' '), place)) return true
  return shown.some(other => other !== component && isNamed(other, place) && holdsComponent(other, component))
}

const isNamed = ({ entry }: ShownComponent, place: string) =>
  isKind(entry.component, place.replaceAll('>', ' ').replace(/\s+/g, ' ')) || holdsEvery(entry.label ?? '', place)

/** Whether each of the words stands somewhere in the text. */
export const holdsEvery = (text: string, words: string): boolean => {
  const single = words.split(/[^\p{L}\p{M}\p{N}]+/u).filter(Boolean)
  return single.length > 0 && single.every(word => holdsWords(text, word))
}

/** "Billing Auto renew" may mean what is called "Auto renew" in "Billing", or "renew" in "Billing Auto". */
export function splitsOf(name: string): readonly SectionPath[] {
  const words = name.trim().split(/\s+/)
  return words.slice(1).map((_, index) => ({
    place: words.slice(0, index + 1).join(' '),
    label: words.slice(index + 1).join(' '),
  }))
}

/** The components of that label in that place. */
export const componentsAt = (
  { place, label }: SectionPath,
  shown: readonly ShownComponent[],
): readonly ShownComponent[] =>
  shown.filter(component => isSameName(component.entry.label, label) && isWithin(component, place, shown))
