import { watchTabStop } from '#kit/behaviours/container-tab-stop.ts'
import { enterTransition, exitThen } from '#kit/behaviours/transitions.ts'
import { subscribePart } from '#kit/core/parts/bind-part.ts'
import type { Part } from '#kit/core/parts/part.ts'
import { watchFindable } from '#kit/overlays/find-in-page/watch-findable.ts'
import type { TabsApi } from './tabs-api.ts'
import type { TabsState } from './tabs.ts'

type PanelProps = { readonly keepMounted?: boolean; readonly hiddenUntilFound?: boolean }

/** Lets a panel come and go by the page's transitions, and the browser's search open it. */
export function bindPanel(element: HTMLElement, part: Part<PanelProps, TabsApi, TabsState>): () => void {
  const { key, store, api } = part
  const { internal } = api
  const isSelected = () => internal.shows(store.get(), key)
  const isExiting = () => store.get().exiting.includes(key)
  const findable = watchFindable(element, {
    shown: () => isSelected() || isExiting(),
    findable: () => part.props.hiddenUntilFound ?? store.get().hiddenUntilFound,
    reveal: event => api.select(key, { reason: 'find-in-page', event }),
  })
  const tabStop = watchTabStop(element, () => true)
  const unregister = internal.registerPanel(key)
  let wasSelected = isSelected()
  let cancel = wasSelected && internal.hasChanged() ? enterTransition(element) : () => {}
  const unsubscribe = subscribePart(part, () => {
    findable.check()
    if (isSelected() === wasSelected) return
    wasSelected = !wasSelected
    cancel()
    element.toggleAttribute('data-selected', wasSelected)
    if (wasSelected) cancel = enterTransition(element)
    else if (isExiting()) cancel = exitThen(element, () => internal.finishExit(key))
  })
  return () => {
    unsubscribe()
    cancel()
    unregister()
    tabStop.stop()
    findable()
  }
}
