import { closestComposed, containsComposed } from '#kit/core/input/page.ts'

/** Whether the target lies in something that matches, as far as the sheet reaches. */
export function isWithin(sheet: HTMLElement, selector: string, target: EventTarget | null): boolean {
  const found = target instanceof Element ? closestComposed(target, selector) : null
  return found !== null && containsComposed(sheet, found)
}
