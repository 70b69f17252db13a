import { onNativeValue } from '#kit/core/input/native-value.ts'
import type { Store } from '#kit/core/state/store.ts'

/** Keeps the text area as high as its text while the state says so. */
export function followAutoResize(field: HTMLElement, store: Store<{ autoResize: boolean }>): () => void {
  let stop: (() => void) | undefined
  const follow = () => {
    const { autoResize } = store.get()
    if (autoResize === (stop !== undefined) || !(field instanceof HTMLTextAreaElement)) return
    stop?.()
    stop = autoResize ? autoResizeTextarea(field) : undefined
  }
  follow()
  const unsubscribe = store.subscribe(follow)
  return () => {
    unsubscribe()
    stop?.()
  }
}

/** The result gives the text area its own height back. */
function autoResizeTextarea(field: HTMLTextAreaElement): () => void {
  if (CSS.supports('field-sizing', 'content')) {
    field.style.setProperty('field-sizing', 'content')
    return () => field.style.removeProperty('field-sizing')
  }
  const resize = () => {
    field.style.height = 'auto'
    const borders = field.offsetHeight - field.clientHeight
    field.style.height = `${field.scrollHeight + borders}px`
  }
  let width: number | undefined
  const observer = new ResizeObserver(entries => {
    const next = entries.at(-1)?.contentRect.width
    if (next === width) return
    width = next
    resize()
  })
  resize()
  observer.observe(field)
  const stop = onNativeValue(field, resize)
  return () => {
    observer.disconnect()
    stop()
    field.style.removeProperty('height')
  }
}
