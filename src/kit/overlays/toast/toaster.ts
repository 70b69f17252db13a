import { pageSingleton } from '#kit/core/input/page-singleton.ts'
import { overlayHost, type OverlayHost } from './overlay-host.ts'
import { createToastList, type ToastList } from './toast-list.ts'
import { type ToastContent, toastFields, type ToastFields, toastRecord, type ToastType } from './toast-record.ts'

type Show = (content: ToastContent, options?: ToastFields) => string
type Task<Value> = PromiseLike<Value> | (() => PromiseLike<Value>)
type Message<Outcome> = ToastContent | ((outcome: Outcome) => ToastContent)

type Operations = Pick<ToastList, 'toasts' | 'subscribe'> & {
  readonly success: Show
  readonly error: Show
  readonly info: Show
  readonly warning: Show
  readonly loading: Show
  /** Shows that the task runs, then how it ended; without a message for that the toast closes. */
  readonly promise: <Value>(
    task: Task<Value>,
    messages: {
      readonly loading: ToastContent
      readonly success?: Message<Value>
      readonly error?: Message<unknown>
    },
    options?: ToastFields,
  ) => string
  /** False when no toast has the id. */
  readonly update: (id: string, content: ToastContent) => boolean
  /** Closes the toast with the id, or all. */
  readonly dismiss: (id?: string) => void
}
/** Shows short notices from anywhere; calling it shows one and gives its id. */
export type Toaster = Show & Operations

/** What a region that shows the toasts needs beside the toaster. */
export type ToasterInternals = Pick<ToastList, 'close' | 'attachRegion' | 'hasPlacedRegion'>

const internals = pageSingleton('ui-sdk.toaster-internals@1', () => new WeakMap<Toaster, ToasterInternals>())

export function toasterInternals(toaster: Toaster): ToasterInternals {
  const known = internals.get(toaster)
  if (!known) throw new Error('Expected a toaster from createToaster().')
  return known
}

const DEFAULT_DURATION_MS = 5000
type ToasterOptions = { readonly duration?: number; readonly overlays?: OverlayHost }

export function createToaster({
  duration = DEFAULT_DURATION_MS,
  overlays = overlayHost,
}: ToasterOptions = {}): Toaster {
  const list = createToastList(() => overlays.mount('toaster', { toaster }))

  const update = (id: string | undefined, fields: ToastFields) => {
    const shown = list.find(id)
    if (shown) list.update(toastRecord({ ...fields, id }, duration, shown))
    return shown?.id
  }
  const show = (fields: ToastFields) => {
    const updated = update(fields.id, fields)
    if (updated !== undefined) return updated
    const toast = toastRecord(fields, duration)
    list.add(toast)
    return toast.id
  }
  const showAs =
    (type: ToastType): Show =>
    (content, options) =>
      show({ ...toastFields(content, options), type })

  const promise: Toaster['promise'] = (task, messages, options) => {
    const running = start(task)
    const id = show({ ...toastFields(messages.loading, options), type: 'loading' })
    const loading = list.find(id)
    const settle = (type: 'success' | 'error', content: ToastContent) => {
      if (content === undefined) return void list.close(id, 'imperative')
      const fields: ToastFields = { ...toastFields(content), id, type }
      if (update(id, fields) !== undefined || type === 'success') return
      // A failure shows also after the user has closed the toast.
      list.add(toastRecord(fields, duration, { ...loading, order: undefined }))
    }
    void running.then(
      value => settle('success', messageFor(messages.success, value)),
      (error: unknown) => settle('error', messageFor(messages.error, error)),
    )
    return id
  }

  const toaster: Toaster = Object.assign<Show, Operations>((content, options) => show(toastFields(content, options)), {
    success: showAs('success'),
    error: showAs('error'),
    info: showAs('info'),
    warning: showAs('warning'),
    loading: showAs('loading'),
    promise,
    update: (id, content) => update(id, toastFields(content)) !== undefined,
    dismiss: id => {
      const ids = id === undefined ? list.toasts().map(toast => toast.id) : [id]
      for (const one of ids) list.close(one, 'imperative')
    },
    toasts: list.toasts,
    subscribe: list.subscribe,
  })
  internals.set(toaster, list)
  return toaster
}

/** The page's toaster. */
export const defaultToaster = pageSingleton('ui-sdk.toast@1', createToaster)

function start<Value>(task: Task<Value>): Promise<Value> {
  let result: PromiseLike<Value>
  try {
    result = typeof task === 'function' ? task() : task
  } catch (error) {
    return Promise.reject(error)
  }
  if (typeof result?.then !== 'function') throw new TypeError('Expected a promise, or a function that returns one.')
  return Promise.resolve(result)
}

function messageFor<Outcome>(message: Message<Outcome>, outcome: Outcome): ToastContent {
  if (typeof message !== 'function') return message
  try {
    return message(outcome)
  } catch (error) {
    // The loading toast must still go.
    reportError(error)
    return undefined
  }
}
