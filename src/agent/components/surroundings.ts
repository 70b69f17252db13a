import { isAriaHidden } from '#kit/behaviours/modal-state.ts'
import { composedParent } from '#kit/core/input/page.ts'
import { lookOnce } from './read-page.ts'

/** What the elements around a place on the page say about everything inside, also across slots and shadow roots. */
export type Surroundings = {
  readonly isHidden: boolean
  /** Inside the hidden content of a closed popup. */
  readonly isInClosedContent: boolean
  /** Assistive technology doesn't see it, or it is on its way out. */
  readonly isLeaving: boolean
  readonly isInert: boolean
  readonly isOffLimits: boolean
  readonly isSecret: boolean
  /** The list or table row. */
  readonly row: Element | undefined
  /** Elements that can name a section, the outermost first. */
  readonly sections: readonly Element[]
}

const NOTHING: Surroundings = {
  isHidden: false,
  isInClosedContent: false,
  isLeaving: false,
  isInert: false,
  isOffLimits: false,
  isSecret: false,
  row: undefined,
  sections: [],
}
const ROWS = 'li, tr, [role="row"], [role="listitem"]'
const SECTIONS = '[role="tabpanel"], [role="region"], [role="group"], fieldset, section'
const TELLING = `${ROWS}, ${SECTIONS}, [hidden], [aria-hidden="true"], [data-ending-style], [inert], [popover],
  [data-agent-hidden], [data-agent-secret]`

export const surroundingsOf: (node: Node) => Surroundings = lookOnce(node => {
  const parent = composedParent(node)
  const outer = parent ? surroundingsOf(parent) : NOTHING
  return node instanceof Element && node.matches(TELLING) ? inside(node, outer) : outer
})

function inside(element: Element, outer: Surroundings): Surroundings {
  const isHidden = element.hasAttribute('hidden')
  const isContent = element.getAttribute('data-slot')?.endsWith('-content') ?? false
  // A popup stands in no row or section, though it lies there in the document.
  const { row, sections } = element.hasAttribute('popover') ? NOTHING : outer
  return {
    isHidden: outer.isHidden || isHidden,
    isInClosedContent: outer.isInClosedContent || (isHidden && isContent),
    isLeaving: outer.isLeaving || isAriaHidden(element) || element.hasAttribute('data-ending-style'),
    isInert: outer.isInert || element.hasAttribute('inert'),
    isOffLimits: outer.isOffLimits || element.hasAttribute('data-agent-hidden'),
    isSecret: outer.isSecret || element.hasAttribute('data-agent-secret'),
    row: element.matches(ROWS) ? element : row,
    sections: element.matches(SECTIONS) ? [...sections, element] : sections,
  }
}
