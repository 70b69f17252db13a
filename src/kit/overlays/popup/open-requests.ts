import type { Change, ChangeRequest } from '#kit/core/state/change.ts'
import { type ChangeCause, type ChangeReason, changeSource, eventSource } from '#kit/core/state/change-source.ts'
import { markNotAwaited } from '#kit/core/state/run-action.ts'
import type { Store } from '#kit/core/state/store.ts'
import type { Anchor } from '../placement/anchor-box.ts'
import type { Dismissal } from './dismissal.ts'
import type { CloseDetails, CloseRequest, FocusReturnMode, PopupOpener } from './popup-controller-options.ts'
import type { PopupController } from './popup-controller.ts'
import type { PopupState } from './popup-state.ts'
import type { TriggerPayload } from './trigger-payload.ts'

/** What a popup is opened with; components add fields of their own. */
export type OpenRequest = {
  readonly reason?: ChangeReason
  readonly event?: Event
  /** Closes the popup again when it aborts. */
  readonly signal?: AbortSignal
  readonly by?: PopupOpener
  readonly trigger?: string
  readonly payload?: unknown
  /** Where the popup is placed, in place of its trigger. */
  readonly anchor?: Anchor
  readonly [field: string]: unknown
}
export type HideRequest = CloseRequest & { readonly reason?: ChangeReason }

/** Settles when the popup has closed, or at once when it didn't open. */
export type OpenResult = Promise<CloseDetails>

export type OpenRules = {
  /** Fields that the component adds to the details of every change of `open`. */
  readonly details?: () => object
  /** How focus returns unless a close says so. */
  readonly returnFocus?: FocusReturnMode
  /** These wrap what opens and closes the popup; they give whether it did. */
  readonly open?: (request: OpenRequest, proceed: (by?: PopupOpener) => boolean) => boolean
  readonly reopen?: (request: OpenRequest, proceed: () => void) => void
  readonly close?: (request: HideRequest, proceed: () => boolean) => boolean
}
type Setup = {
  readonly store: Store<PopupState>
  readonly change: Change<PopupState>
  readonly popup: PopupController
  readonly dismissal?: Dismissal
  readonly payload?: TriggerPayload
  readonly rules: OpenRules
  readonly onDestroy: (callback: () => void) => void
}

/** Opens and closes a popup for everybody who asks: its parts, the page, agents and the popup itself. */
export function createOpenRequests({ store, change, popup, dismissal, payload, rules, onDestroy }: Setup) {
  let anchor: Anchor | undefined
  let changingTo: boolean | undefined
  /** Why the popup is about to close. */
  let closing: CloseDetails | undefined
  const waiting = new Set<(details: CloseDetails) => void>()

  const settle = (details: CloseDetails) => {
    for (const resolve of waiting) resolve(details)
    waiting.clear()
  }
  const changeOpen = (open: boolean, request: ChangeRequest) => {
    const outer = changingTo
    changingTo = open
    try {
      return change('open', open, { ...request, ...rules.details?.() })
    } finally {
      changingTo = outer
    }
  }

  const result = (signal?: AbortSignal): OpenResult => {
    const closed = new Promise<CloseDetails>(resolve => waiting.add(resolve))
    if (signal) {
      const close = () => hide({ reason: 'imperative' })
      signal.addEventListener('abort', close)
      void closed.then(() => signal.removeEventListener('abort', close))
    }
    return markNotAwaited(closed)
  }
  const notOpened = (reason: ChangeReason, event?: Event) => ({
    opened: false,
    result: markNotAwaited(Promise.resolve<CloseDetails>({ reason, source: eventSource(reason, event) })),
  })

  const takeOver = ({ trigger, payload: given, reason = 'trigger-press', event, ...request }: OpenRequest) => {
    anchor = request.anchor
    payload?.handOver(trigger, given, { reason, event })
  }
  const reopen = (request: OpenRequest, cause: ChangeRequest) => {
    const { by = 'imperative', trigger } = request
    // A press on the trigger of a popup that opened by hovering makes it stay.
    if (popup.opener === 'hover' && by !== 'hover') popup.opening(by, request.event)
    if (trigger === undefined) {
      anchor = request.anchor ?? anchor
      if ('payload' in request) payload?.reopening(request.payload, cause)
    }
    const proceed = () => {
      if (trigger !== undefined && trigger !== store.get().trigger) takeOver(request)
    }
    if (rules.reopen) rules.reopen(request, proceed)
    else proceed()
  }

  const attempt = (request: OpenRequest, reason?: ChangeReason) => {
    const { event, signal } = request
    if (signal?.aborted) return notOpened('imperative')
    const cause = { reason: request.reason ?? (event ? 'trigger-press' : 'imperative'), event }
    if (store.get().open) {
      reopen(request, cause)
      return { opened: true, result: result(signal) }
    }
    const proceed = (by = request.by ?? 'imperative') => {
      anchor = request.anchor
      const undo = payload?.opening(request.trigger, request.payload, cause)
      popup.opening(by, event)
      if (changeOpen(true, { reason: reason ?? cause.reason, event })) return true
      undo?.()
      popup.opening('imperative')
      return false
    }
    const opened = rules.open ? rules.open(request, proceed) : proceed()
    return opened ? { opened, result: result(signal) } : notOpened(reason ?? cause.reason, event)
  }

  const hide = (request: HideRequest = {}): boolean => {
    const { reason = 'imperative', event, returnValue } = request
    if (!store.get().open || dismissal?.allows(reason, event) === false) return false
    const proceed = () => {
      closing = { reason, source: eventSource(reason, event), returnValue }
      popup.returnFocus(request.focus ?? rules.returnFocus ?? true)
      if (changeOpen(false, returnValue === undefined ? { reason, event } : { reason, event, returnValue })) return true
      popup.returnFocus(true)
      closing = undefined
      return false
    }
    return rules.close ? rules.close(request, proceed) : proceed()
  }

  popup.observe(open => {
    const details = closing ?? { reason: 'imperative', source: changeSource('imperative') }
    closing = undefined
    if (open) return undefined
    settle(details)
    return details
  })
  onDestroy(() => settle({ reason: 'unmount', source: 'programmatic' }))

  const setOpen = (open: boolean, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
    if (open === (changingTo ?? store.get().open)) return false
    return open ? attempt({ reason, event }).opened : hide({ reason, event })
  }
  return {
    /** What the page and agents may call. */
    api: {
      isOpen: () => store.get().open,
      setOpen,
      open: (request: OpenRequest = {}): OpenResult => attempt({ reason: 'imperative', ...request }).result,
      close: (request?: Pick<HideRequest, 'reason' | 'event' | 'returnValue'>): boolean => hide(request),
      toggle: (cause?: ChangeCause): boolean => setOpen(!store.get().open, cause),
    },
    attempt,
    show: (request: OpenRequest): OpenResult => attempt(request).result,
    hide,
    /** Moves the open popup to another trigger or anchor. */
    takeOver,
    result,
    /** Where the last request wants the popup placed, if not at its trigger. */
    get anchor() {
      return anchor
    },
  }
}
export type OpenRequests = ReturnType<typeof createOpenRequests>
