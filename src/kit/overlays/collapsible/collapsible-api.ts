import { createChange } from '#kit/core/state/change.ts'
import type { ChangeCause, ChangeReason } from '#kit/core/state/change-source.ts'
import type { ComponentContext, TypedKind } from '#kit/core/declaring/declaration.ts'
import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import type { Opening } from './animate-collapsible.ts'

export type CollapsibleState = {
  open: boolean
  disabled: boolean
  /** A fieldset around the component disables it. */
  formDisabled: boolean
  /** The panel is still there while it closes. */
  exiting: boolean
  /** Whether there is a panel; null until its part had its chance to bind. */
  panel: boolean | null
}
type Options = { open: 'boolean'; onOpenChangeComplete: TypedKind<(open: boolean) => void> }

/** So long after it was asked for, a change of `open` is that request's doing. */
const REQUEST_MS = 100

export function createCollapsibleApi(context: ComponentContext<Options, CollapsibleState>) {
  const { id, store } = context
  const change = createChange(context)
  let request: { readonly reason: ChangeReason; readonly at: number } | undefined
  /** Why the panel is open; nothing when it was from the start, or has settled. */
  let openedBy: ChangeReason | undefined
  let panels = 0

  const takeReason = (): ChangeReason => {
    const reason = request && performance.now() - request.at < REQUEST_MS ? request.reason : 'imperative'
    request = undefined
    return reason
  }
  let wasOpen = store.get().open
  store.subscribe(() => {
    const { open } = store.get()
    if (open === wasOpen) return
    wasOpen = open
    const reason = takeReason()
    openedBy = open ? reason : undefined
    store.set({ exiting: !open && panels > 0 })
  })
  // With the option, the panel must not vanish before it could leave.
  deriveFromOptions(context, ['exiting'], ({ open }, state) =>
    open === undefined || open === state.open ? undefined : { exiting: !open && panels > 0 },
  )

  const setOpen = (open: boolean, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
    if (open === store.get().open) return false
    request = { reason, at: performance.now() }
    return change('open', open, { reason, event })
  }
  return {
    id,
    isOpen: () => store.get().open,
    setOpen,
    open: (cause?: ChangeCause) => setOpen(true, cause),
    close: (cause?: ChangeCause) => setOpen(false, cause),
    toggle: (cause?: ChangeCause) => setOpen(!store.get().open, cause),
    /** Focuses the trigger. */
    focus: () => context.element('trigger')?.focus({ preventScroll: true }),
    internal: {
      trigger: () => context.element('trigger'),
      opening: (): Opening => {
        if (!openedBy) return 'mount'
        return openedBy === 'find-in-page' ? 'instant' : 'animate'
      },
      registerPanel: () => {
        panels++
        store.set({ panel: true })
        return () => {
          panels--
          store.set({ panel: panels > 0, exiting: false })
        }
      },
      exited: () => store.set({ exiting: false }),
      settled: (open: boolean) => {
        openedBy = undefined
        context.options().onOpenChangeComplete?.(open)
      },
    },
  }
}
export type CollapsibleApi = ReturnType<typeof createCollapsibleApi>
