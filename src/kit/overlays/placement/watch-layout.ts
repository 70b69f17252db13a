import { holdShared, type SharedHolds } from '#kit/behaviours/shared-hold.ts'

type Placed = { readonly popup: Element; readonly onChange: () => void }
export type LayoutWatch = {
  /** Follows changes in the shadow roots that hold the anchor, which the document doesn't hear of. */
  readonly watchAnchor: (anchor: Element) => void
  readonly stop: () => void
}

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
      releaseDocument()
      releaseRoots.forEach(release => release())
    },
  }
}

function shadowRootsAround(element: Element): readonly ShadowRoot[] {
  const root = element.getRootNode()
  return root instanceof ShadowRoot ? [root, ...shadowRootsAround(root.host)] : []
}

const EVENTS = ['scroll', 'load', 'input', 'pointermove', 'focusin', 'transitionstart', 'animationstart']

function watchRoot(root: Document | ShadowRoot): () => void {
  const observer = new MutationObserver(tellOfMutations)
  observer.observe(root, { subtree: true, childList: true, attributes: true, characterData: true })
  const listening = new AbortController()
  const options = { capture: true, passive: true, signal: listening.signal }
  for (const type of EVENTS) root.addEventListener(type, tellOfEvent, options)
  if (root instanceof Document) {
    root.defaultView?.addEventListener('resize', tellOfEvent, options)
    root.defaultView?.visualViewport?.addEventListener('resize', tellOfEvent, options)
    root.defaultView?.visualViewport?.addEventListener('scroll', tellOfEvent, options)
    root.fonts.addEventListener('loadingdone', tellOfEvent, options)
  }
  return () => {
    observer.disconnect()
    listening.abort()
  }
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
