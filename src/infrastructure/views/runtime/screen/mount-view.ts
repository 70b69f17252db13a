import type { Stop } from '#src/lib/listeners.ts'
import type { ViewRuntime } from './view-runtime.ts'
import { watchShown } from './watch-shown.ts'

/** Reads a view's data for as long as its element is there, and only while it is seen. */
export function mountView(element: Element, { view, readings, form, state }: ViewRuntime, revision: number): Stop {
  const hasPrivateActions = view.actions.some(({ client }) => client)
  const cancelRunning = () => state.get().running?.abort()
  const stopForm = form.mount()
  let unmount: Stop | undefined
  const stopWatching = watchShown(element, isShown => {
    if (!unmount) unmount = readings.mount(revision, isShown)
    else readings.setVisible(isShown)
    if (!isShown && hasPrivateActions) cancelRunning()
  })
  return () => {
    cancelRunning()
    stopWatching()
    unmount?.()
    stopForm()
  }
}
