import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import { createChange } from '#kit/core/state/change.ts'
import type { CheckboxOptions, CheckboxState, Checked } from './checkbox.ts'
import { changeInGroup, joinGroup } from './checkbox-group.ts'
import { createCheckedApi } from './checked-api.ts'

export function createCheckboxApi(context: ComponentContext<CheckboxOptions, CheckboxState>) {
  const { store } = context
  const change = createChange(context)
  let last = store.get().checked
  let isChanged = false

  const leaves = (from: Checked, to: Checked) =>
    from !== false && to === false && context.element('indicator') !== undefined
  // In the same step, or the page would take the indicator away at once.
  deriveFromOptions(context, ['exiting'], ({ checked }, state) =>
    checked !== undefined && leaves(state.checked, checked) ? { exiting: true } : undefined,
  )
  store.subscribe(() => {
    const { checked } = store.get()
    if (checked === last) return
    const exiting = leaves(last, checked)
    last = checked
    isChanged = true
    store.set({ exiting })
  })

  const group = () => context.options().group?.()
  const api = createCheckedApi(context, change, {
    write: () => {
      const owner = group()
      if (!owner) return undefined
      return (checked, request) => {
        const result = changeInGroup(owner, context.options(), checked, request)
        if (result === undefined) return false
        change('checked', result, request)
        return true
      }
    },
    form: () => group()?.formOwner() ?? null,
  })
  return {
    ...api,
    /** Whether it was ever checked or unchecked since it is there. */
    isChanged: () => isChanged,
    internal: {
      ...api.internal,
      joinGroup: (element: HTMLElement) => joinGroup(context, element),
      finishExit: () => store.set({ exiting: false }),
    },
  }
}
