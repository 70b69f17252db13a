import type { TabsContext } from './tabs-api.ts'
import { tabId } from './tabs-ids.ts'
import type { TabsState } from './tabs.ts'

type Tab = { readonly key: string; readonly disabled: boolean }

/** Decides which tab is selected while neither the page nor the person does. */
export function createOwnSelection(context: TabsContext, replace: (value: string) => void) {
  const { id, store } = context
  const isControlled = () => context.options().value !== undefined
  /** The default, until its tab is there. */
  let awaited = isControlled() ? undefined : context.options().defaultValue
  /** What is selected in its place meanwhile. */
  let substitute: string | undefined
  let hasTabs = false
  /** The first enabled tab that is rendered stands for the selected one until the tabs are known. */
  let first: string | undefined

  store.subscribe(() => {
    const { value } = store.get()
    if (value !== awaited && value !== substitute) awaited = undefined
  })

  /** The tabs that are there now. */
  const update = (tabs: readonly Tab[]) => {
    const isFirstTime = !hasTabs
    const isThere = (key: string | null) => tabs.some(tab => tab.key === key)
    hasTabs ||= tabs.length > 0
    if (isControlled()) {
      awaited = undefined
      return
    }
    if (awaited !== undefined && isThere(awaited)) {
      const value = awaited
      awaited = undefined
      store.set({ value })
    }
    const { value } = store.get()
    const isComing = value !== null && value === awaited && document.getElementById(tabId(id, value))
    const next = tabs.find(tab => !tab.disabled)?.key
    if (isThere(value) || isComing || next === undefined) return
    if (!isFirstTime) return replace(next)
    if (awaited !== undefined) substitute = next
    store.set({ value: next })
  }

  return {
    update,
    shows: ({ value }: TabsState, key: string): boolean => key === (hasTabs || value !== null ? value : first),
    claims: ({ value }: TabsState, key: string, disabled: boolean): boolean => {
      if (value !== null) return key === value
      if (!disabled) first ??= key
      return key === first
    },
  }
}
