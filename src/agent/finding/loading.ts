import { isScreenComing } from '#design/states/late-screen.tsx'
import { isVisible } from '../components/visibility.ts'

const SIGNS = '[role="status"], [aria-busy="true"]:not(button, input, textarea)'

/** Some two seconds: what takes longer may never come. */
export const MAX_LOADING_WAITS = 60

/** Tells whether something has begun to load since: code, or what screen readers hear of. */
export function watchLoading(): () => boolean {
  const earlier = new Set(loadingSigns())
  return () => isScreenComing() || loadingSigns().some(sign => !earlier.has(sign))
}

export const isPageLoading = (): boolean => isScreenComing() || loadingSigns().length > 0

const loadingSigns = () =>
  Array.from(document.querySelectorAll(SIGNS)).filter(
    sign => (sign.ariaBusy === 'true' || /^\s*Loading\b/.test(sign.ariaLabel ?? sign.textContent)) && isVisible(sign),
  )
