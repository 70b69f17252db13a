import { isAndroid } from '#kit/core/input/page.ts'
import { lastEscapeAt } from './layer-escape.ts'

/** Browsers take an Escape for a back gesture as well. */
const SAME_PRESS_MS = 100

/** Calls the function when the person goes back on Android; nothing happens elsewhere. */
export function watchBack(onClose: (event: Event) => void): () => void {
  if (!isAndroid() || typeof CloseWatcher === 'undefined') return () => {}
  const watcher = new CloseWatcher()
  watcher.addEventListener('close', event => {
    if (performance.now() - lastEscapeAt() >= SAME_PRESS_MS) onClose(event)
  })
  return () => watcher.destroy()
}
