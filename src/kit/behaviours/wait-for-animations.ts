/** What an animation may take longer than it declares. */
const GRACE_MS = 50

/** Calls the function once the animations and transitions of the element, and of all inside it, have ended. */
export function waitForAnimations(element: HTMLElement, done: () => void): () => void {
  const animations = element
    .getAnimations({ subtree: true })
    .filter(({ timeline }) => timeline instanceof DocumentTimeline)
  if (animations.length === 0) {
    done()
    return () => {}
  }
  let isWaiting = true
  const stop = () => {
    isWaiting = false
    clearTimeout(timer)
  }
  const end = () => {
    if (!isWaiting) return
    stop()
    done()
  }
  // Some animations never end, or are paused.
  const timer = setTimeout(end, expectedMs(element, animations) + GRACE_MS)
  void Promise.allSettled(animations.map(({ finished }) => finished)).then(end)
  return stop
}

const expectedMs = (element: HTMLElement, animations: readonly Animation[]) =>
  Math.max(
    0,
    declaredMs(getComputedStyle(element)),
    declaredMs(getComputedStyle(element, '::backdrop')),
    ...animations.map(remainingMs),
  )

function remainingMs({ effect, currentTime }: Animation): number {
  const left = Number(effect?.getComputedTiming().endTime) - Number(currentTime)
  return Number.isFinite(left) ? left : 0
}

/** The longest that the declared transitions and animations take; an endless animation counts once. */
function declaredMs(style: CSSStyleDeclaration): number {
  const transitions = longest(times(style.transitionDuration), times(style.transitionDelay), [1])
  const counts = style.animationIterationCount.split(',').map(count => Number(count) || 1)
  return Math.max(transitions, longest(times(style.animationDuration), times(style.animationDelay), counts))
}

/** The lists are paired by position; shorter ones repeat. */
const longest = (durations: readonly number[], delays: readonly number[], counts: readonly number[]) =>
  Math.max(...durations.map((duration, index) => duration * at(counts, index) + at(delays, index)))

const at = (list: readonly number[], index: number) => list[index % list.length] ?? 0

const times = (text: string) =>
  text.split(',').map(time => (parseFloat(time) || 0) * (time.trim().endsWith('ms') ? 1 : 1000))
