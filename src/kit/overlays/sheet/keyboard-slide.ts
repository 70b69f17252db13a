import { prefersReducedMotion } from '#kit/core/input/page.ts'
import { watchKeyboardInset } from '../dialog/keyboard-inset.ts'

const SLIDE = { duration: 250, easing: 'cubic-bezier(0.38, 0.7, 0.125, 1)' }

/** Lets a sheet slide to its new place when the on-screen keyboard comes or goes. */
export function followKeyboard(host: HTMLElement, sheet: HTMLElement, onChange: () => void): () => void {
  const heightOf = () => visualViewport?.height
  const topOf = () => sheet.getBoundingClientRect().top
  let height = heightOf()
  let top = 0
  let slide: Animation | undefined
  const stop = watchKeyboardInset(host, {
    before: () => {
      top = topOf()
    },
    after: () => {
      onChange()
      const hasResized = heightOf() !== height
      height = heightOf()
      const offset = top - topOf()
      if (!hasResized || Math.abs(offset) < 1 || prefersReducedMotion()) return
      slide?.cancel()
      slide = host.animate({ translate: [`0 ${offset}px`, '0 0'] }, SLIDE)
    },
  })
  return () => {
    stop()
    slide?.cancel()
  }
}
