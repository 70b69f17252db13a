const SIDES = ['top', 'right', 'bottom', 'left']
const CORNERS = ['top-left', 'top-right', 'bottom-right', 'bottom-left']

/** What an element's place on the page gives it, and its copy elsewhere would lose. */
export const previewStyleProperties: readonly string[] = [
  'color',
  'font-family',
  'font-size',
  'font-style',
  'font-weight',
  'letter-spacing',
  'line-height',
  'text-align',
  'text-transform',
  'direction',
  'background-color',
  ...SIDES.flatMap(side => [`padding-${side}`, `border-${side}-width`, `border-${side}-style`, `border-${side}-color`]),
  ...CORNERS.map(corner => `border-${corner}-radius`),
]

/** A copy of a dragged element that follows the pointer, which started at the origin. */
export function createDragPreview(element: HTMLElement, origin: { readonly x: number; readonly y: number }) {
  const { left, top, width, height } = element.getBoundingClientRect()
  const computed = getComputedStyle(element)
  const copied = previewStyleProperties.map(property => [property, computed.getPropertyValue(property)] as const)
  const el = element.cloneNode(true) as HTMLElement
  forgetNames(el)
  el.setAttribute('aria-hidden', 'true')
  el.setAttribute('data-drag-preview', '')
  el.removeAttribute('tabindex')
  el.inert = true
  for (const [property, value] of copied) el.style.setProperty(property, value)
  Object.assign(el.style, {
    position: 'fixed',
    inset: 'auto',
    left: `${left}px`,
    top: `${top}px`,
    width: `${width}px`,
    height: `${height}px`,
    margin: '0',
    boxSizing: 'border-box',
    overflow: 'visible',
    pointerEvents: 'none',
    zIndex: '2147483647',
    translate: 'none',
  } satisfies Partial<CSSStyleDeclaration>)
  element.ownerDocument.body.append(el)
  showOnTop(el)

  return {
    el,
    move: (x: number, y: number) => {
      el.style.translate = `${x - origin.x}px ${y - origin.y}px`
    },
    remove: () => el.remove(),
  }
}

/** The document must not hold an id twice, and a checked copy would uncheck the radio button that it copies. */
function forgetNames(copy: HTMLElement) {
  for (const element of [copy, ...copy.querySelectorAll('*')]) {
    element.removeAttribute('id')
    if (element.matches('input[type=radio][name], details[name]')) element.removeAttribute('name')
  }
}

function showOnTop(el: HTMLElement) {
  try {
    el.popover = 'manual'
    el.showPopover()
  } catch {
    // It then lies below open dialogs.
  }
}
