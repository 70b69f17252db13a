import { bindingPathsOf } from './bindings.ts'
import { parsePointer } from './data-pointer.ts'

/** Leads to the first wrong number that an action would send the last valid one of; true when there is one. */
export function guardInvalidNumbers(pressed: Element, context: unknown, base?: string): boolean {
  const paths = bindingPathsOf(context, base).map(parsePointer)
  const reads = (field: HTMLElement) => {
    const segments = parsePointer(field.dataset.catalogNumber ?? '')
    return paths.some(path => path.every((segment, index) => segment === segments[index]))
  }
  const surface = pressed.closest('[data-catalog-surface]')
  const wrong = surface?.querySelectorAll<HTMLElement>('[data-catalog-number][aria-invalid="true"]') ?? []
  const first = Array.from(wrong).find(reads)
  first?.focus()
  return first !== undefined
}
