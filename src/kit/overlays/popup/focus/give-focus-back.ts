import { pushCount } from '#kit/behaviours/layer-stack.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { inNextTask } from '#kit/core/state/later.ts'
import type { FocusReturnMode } from '../popup-controller-options.ts'
import { type FinalFocus, focusedIn, isFocusLost, type ReturnFocus } from './return-focus.ts'

/** A press that lasts longer doesn't hold the focus back. */
const MAX_PRESS_MS = 1000

/** Returns the focus from a popup that has just closed, at the moment that suits how it was closed. */
export function giveFocusBack(
  mode: FocusReturnMode,
  content: HTMLElement,
  returnFocus: ReturnFocus,
  finalFocus: FinalFocus | null | undefined,
) {
  const { ownerDocument: document } = content
  const pushes = pushCount()
  const hasOtherOpened = () => pushCount() !== pushes
  const restore = () => returnFocus.restore(content, { finalFocus })

  if (mode === 'later') {
    afterRelease(() => {
      if (!focusedIn(document)) restore()
    })
  } else if (mode === 'unless-moved') {
    queueFlush(() => {
      const focused = focusedIn(document)
      if ((!focused || content.contains(focused)) && !hasOtherOpened()) restore()
    })
  } else if (mode) {
    restore()
    const receiver = focusedIn(document)
    // The close may take away what got the focus, such as a button that its list no longer shows.
    inNextTask(() => {
      const isGone = receiver && !receiver.isConnected
      if (isGone && isFocusLost(document) && !hasOtherOpened())
        returnFocus.restore(content, { finalFocus, withSelection: false })
    })
  }
}

/** Runs the function in the task after the pointer is released. */
function afterRelease(work: () => void) {
  const release = () => {
    clearTimeout(timer)
    window.removeEventListener('pointerup', release, true)
    setTimeout(work)
  }
  const timer = setTimeout(release, MAX_PRESS_MS)
  window.addEventListener('pointerup', release, true)
}
