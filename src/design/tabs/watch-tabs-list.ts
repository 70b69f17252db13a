const TAB = '[role="tab"]'
const MOVING = 'data-mw-moving'
const FITS = 'data-mw-fits'

/** Keeps a strip of tabs as it must be while it is on the page. */
export function watchTabsList(list: HTMLElement | null): (() => void) | undefined {
  if (!list) return undefined
  const ends = [watchTabsFit(list), markMoves(list), scrollByWheel(list)]
  return () => ends.forEach(end => end())
}

/** Marks a strip that has room for all its tabs with `data-mw-fits`; another one shows the selected tab. */
function watchTabsFit(list: HTMLElement): () => void {
  let hasRevealed = false
  const reveal = (tab: Element | null, isSmooth: boolean) => {
    const fits = list.scrollWidth <= list.clientWidth
    list.toggleAttribute(FITS, fits)
    if (fits || !tab) return
    const inset = parseFloat(getComputedStyle(list).paddingLeft) || 0
    const room = list.getBoundingClientRect()
    const box = tab.getBoundingClientRect()
    const hiddenAtStart = room.left + inset - box.left
    const hiddenAtEnd = Math.max(0, box.right - (room.right - inset))
    // A scroll by a distance would be added to one under way.
    const left = list.scrollLeft + (hiddenAtStart > 0 ? -hiddenAtStart : hiddenAtEnd)
    // "auto" is smooth for people who like motion.
    if (left !== list.scrollLeft) list.scrollTo({ left, behavior: isSmooth && hasRevealed ? 'auto' : 'instant' })
    hasRevealed = true
  }
  const revealSelected = (isSmooth = false) => reveal(list.querySelector(`${TAB}[data-selected]`), isSmooth)

  const sizes = new ResizeObserver(() => revealSelected())
  const observeTabs = () => {
    for (const element of [list, ...list.querySelectorAll(TAB)]) sizes.observe(element, { box: 'border-box' })
  }
  const changes = new MutationObserver(records => {
    if (records.some(({ type }) => type === 'childList')) observeTabs()
    revealSelected(records.some(({ type }) => type === 'attributes'))
  })
  const onFocusIn = ({ target }: FocusEvent) => reveal(target instanceof Element ? target.closest(TAB) : null, true)

  revealSelected()
  observeTabs()
  changes.observe(list, { subtree: true, childList: true, attributeFilter: ['data-selected'] })
  list.addEventListener('focusin', onFocusIn)
  void document.fonts.ready.then(() => {
    if (list.isConnected) revealSelected()
  })
  return () => {
    sizes.disconnect()
    changes.disconnect()
    list.removeEventListener('focusin', onFocusIn)
  }
}

/** Marks the indicator while a press of the person may move it. Only then it slides. */
function markMoves(list: HTMLElement): () => void {
  const listening = new AbortController()
  const { signal } = listening
  const indicator = () => list.querySelector('[data-slot="tabs-indicator"]')
  const unmark = () => {
    const element = indicator()
    if (element?.getAnimations().length === 0) element.removeAttribute(MOVING)
  }
  const mark = () => {
    indicator()?.setAttribute(MOVING, '')
    requestAnimationFrame(() => requestAnimationFrame(unmark))
  }
  // A tab is chosen when the pointer is released: the press alone moves nothing.
  for (const type of ['click', 'keydown']) list.addEventListener(type, mark, { capture: true, signal })
  for (const type of ['transitionend', 'transitioncancel']) list.addEventListener(type, unmark, { signal })
  return () => listening.abort()
}

/** A plain wheel turns only up and down. At its ends the strip leaves it to the page. */
function scrollByWheel(list: HTMLElement): () => void {
  const onWheel = (event: WheelEvent) => {
    if (list.hasAttribute(FITS) || event.deltaX !== 0 || event.ctrlKey || event.shiftKey) return
    const before = list.scrollLeft
    const left = getComputedStyle(list).direction === 'rtl' ? -event.deltaY : event.deltaY
    list.scrollBy({ left, behavior: 'instant' })
    if (list.scrollLeft !== before) event.preventDefault()
  }
  list.addEventListener('wheel', onWheel, { passive: false })
  return () => list.removeEventListener('wheel', onWheel)
}
