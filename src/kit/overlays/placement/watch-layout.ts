import { holdShared, type SharedHolds } from '#kit/behaviours/shared-hold.ts'

type Placed = { readonly popup: Element; readonly onChange: () => void }
export type LayoutWatch = {
  /** Follows changes in the shadow roots that hold the anchor, which the document doesn't hear of. */
  readonly watchAnchor: (anchor: Element) => void
  readonly stop: () => void
}

/** Popups often follow each other, and browsers are slow to change who hears of the pointer. */
const LINGER_MS = 1000

const placed = new Set<Placed>()
const roots: SharedHolds<Document | ShadowRoot> = new Map()

/** Calls the function when anything on the page may have moved the popup or what it is placed at. */
export function watchLayout(popup: Element, onChange: () => void): LayoutWatch {
  const entry = { popup, onChange }
  const sizes = new ResizeObserver(onChange)
  const releaseDocument = holdShared(roots, popup.ownerDocument, watchRoot)
  let anchorRoot: Node | undefined
  let releaseRoots: readonly (() => void)[] = []
  placed.add(entry)
  sizes.observe(popup)
  return {
    watchAnchor: anchor => {
      const root = anchor.getRootNode()
      if (root === anchorRoot) return
      anchorRoot = root
      const previous = releaseRoots
      releaseRoots = shadowRootsAround(anchor).map(shadow => holdShared(roots, shadow, watchRoot))
      previous.forEach(release => release())
    },
    stop: () => {
      placed.delete(entry)
      sizes.disconnect()
      setTimeout(releaseDocument, LINGER_MS)
      releaseRoots.forEach(release => release())
    },
  }
}

function shadowRootsAround(element: Element): readonly ShadowRoot[] {
  const root = element.getRootNode()
  return root instanceof ShadowRoot ? [root, ...shadowRootsAround(root.host)] : []
}

const EVENTS = ['scroll', 'load', 'input', 'pointermove', 'focusin', 'transitionstart', 'animationstart']
const CAPTURE = { capture: true, passive: true }

function watchRoot(root: Document | ShadowRoot): () => void {
  const observer = new MutationObserver(tellOfMutations)
  const targets = root instanceof Document ? windowEvents(root) : []
  const events = [...EVENTS.map((type): [EventTarget, string] => [root, type]), ...targets]
  observer.observe(root, { subtree: true, childList: true, attributes: true, characterData: true })
  for (const [target, type] of events) target.addEventListener(type, tellOfEvent, CAPTURE)
  return () => {
    observer.disconnect()
    for (const [target, type] of events) target.removeEventListener(type, tellOfEvent, CAPTURE)
  }
}

function windowEvents({ defaultView: window, fonts }: Document): readonly [EventTarget, string][] {
  const viewport = window?.visualViewport
  return [
    [fonts, 'loadingdone'],
    ...(window ? [[window, 'resize'] as [EventTarget, string]] : []),
    ...(viewport ? ['resize', 'scroll'].map((type): [EventTarget, string] => [viewport, type]) : []),
  ]
}

/** What happens inside a popup doesn't move it; its own size is observed. */
function tellOfEvent({ target }: Event) {
  for (const { popup, onChange } of placed) if (!(target instanceof Node && popup.contains(target))) onChange()
}

function tellOfMutations(records: readonly MutationRecord[]) {
  // Lists move their highlight by this attribute, often and without any effect on the layout.
  const moving = records.filter(({ attributeName }) => attributeName !== 'aria-activedescendant')
  for (const { popup, onChange } of placed) if (moving.some(({ target }) => !popup.contains(target))) onChange()
}
