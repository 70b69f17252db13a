/** How many frames an element may take to appear. */
const MAX_FRAMES = 60

type FocusWhenReadyOptions = {
  readonly scroll?: boolean
  /** Shows where the focus is, also to somebody who pressed with a pointer. */
  readonly visible?: boolean
}

/** Focuses what is still on its way to the page. */
export function focusWhenReady(
  find: () => HTMLElement | null | undefined,
  { scroll = false, visible }: FocusWhenReadyOptions = {},
): void {
  let frames = 0
  const look = () => {
    const element = find()
    if (element) {
      if (scroll) element.scrollIntoView({ behavior: 'smooth', block: 'center' })
      element.focus({ preventScroll: true, ...(visible && { focusVisible: true }) })
    } else if (frames++ < MAX_FRAMES) {
      requestAnimationFrame(look)
    }
  }
  requestAnimationFrame(look)
}
