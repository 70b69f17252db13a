/** How many frames an element may take to appear. */
const MAX_FRAMES = 60

/** Focuses what is still on its way to the page. */
export function focusWhenReady(find: () => HTMLElement | null | undefined, { scroll = false } = {}): void {
  let frames = 0
  const look = () => {
    const element = find()
    if (element) {
      if (scroll) element.scrollIntoView({ behavior: 'smooth', block: 'center' })
      element.focus({ preventScroll: true })
    } else if (frames++ < MAX_FRAMES) {
      requestAnimationFrame(look)
    }
  }
  requestAnimationFrame(look)
}
