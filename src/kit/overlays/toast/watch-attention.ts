type Attention = {
  /** A mouse or a pen is over the region, or has left it. */
  readonly hover: (on: boolean) => void
  /** Focus is in the region, and where outside it came from; or it has left. */
  readonly focus: (on: boolean, from?: HTMLElement) => void
  /** The person is away from the page, or back. */
  readonly away: (reason: 'window-blur' | 'page-hide', on: boolean) => void
}

/** Tells when a person attends to the region, or leaves the page. The result ends that. */
export function watchAttention(region: HTMLElement, { hover, focus, away }: Attention): () => void {
  const document = region.ownerDocument
  const listening = new AbortController()
  const { signal } = listening
  let leaving: ReturnType<typeof setTimeout> | undefined
  let blurring: ReturnType<typeof setTimeout> | undefined
  const holds = (target: EventTarget | null) => target instanceof Node && region.contains(target)

  for (const type of ['pointerenter', 'pointerleave'] as const) {
    const onPointer = ({ pointerType }: PointerEvent) => pointerType !== 'touch' && hover(type === 'pointerenter')
    region.addEventListener(type, onPointer, { signal })
  }
  const onFocusIn = ({ relatedTarget: from }: FocusEvent) =>
    focus(true, from instanceof HTMLElement && !holds(from) ? from : undefined)
  const onFocusOut = ({ relatedTarget: to }: FocusEvent) => {
    if (to) return holds(to) || focus(false)
    clearTimeout(leaving)
    leaving = setTimeout(() => {
      if (!document.hasFocus() || !holds(document.activeElement)) focus(false)
    })
  }
  const onBlur = () => {
    clearTimeout(blurring)
    // An inline frame takes the window's focus, but the person is still here.
    blurring = setTimeout(() => document.activeElement?.localName !== 'iframe' && away('window-blur', true))
  }
  const onFocus = () => {
    clearTimeout(blurring)
    away('window-blur', false)
  }
  const readVisibility = () => away('page-hide', document.hidden)

  region.addEventListener('focusin', onFocusIn, { signal })
  region.addEventListener('focusout', onFocusOut, { signal })
  document.defaultView?.addEventListener('blur', onBlur, { signal })
  document.defaultView?.addEventListener('focus', onFocus, { signal })
  document.addEventListener('visibilitychange', readVisibility, { signal })
  if (document.hidden) readVisibility()
  return () => {
    listening.abort()
    clearTimeout(leaving)
    clearTimeout(blurring)
  }
}
