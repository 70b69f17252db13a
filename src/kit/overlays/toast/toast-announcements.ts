import { visibleText } from '#kit/behaviours/visible-text.ts'
import { announce, joinSentences } from '#kit/collections/announcer.ts'
import { visibleItems } from './toast-items.ts'
import type { ToastRecord } from './toast-record.ts'
import type { ToastContext } from './toast-state.ts'

/** Toasts that come together are announced together, and a steady stream of them isn't held back for ever. */
const QUIET_MS = 100
const LONGEST_WAIT_MS = 400

/** Lets screen readers speak toasts that appeared or changed. */
export function createToastAnnouncements(context: ToastContext) {
  let versions: ReadonlyMap<string, number> = new Map()
  const due = new Set<string>()
  let timer: ReturnType<typeof setTimeout> | undefined
  let waitingSince: number | undefined

  const textOf = ({ id, title, description }: ToastRecord): string => {
    const root = context.element('root', id)
    const parts = [context.element('title', id), context.element('description', id)]
    const shown = parts.flatMap(part => (part && !part.hidden ? visibleText(part) : []))
    if (shown.length > 0) return joinSentences(shown)
    return (root && visibleText(root)) || joinSentences([title, description].filter(text => typeof text === 'string'))
  }
  const send = () => {
    waitingSince = undefined
    const toasts = visibleItems(context.store.get().items).flatMap(({ toast }) => (due.has(toast.id) ? toast : []))
    due.clear()
    for (const priority of ['assertive', 'polite'] as const) {
      const texts = toasts.filter(toast => toast.priority === priority).map(textOf)
      announce(joinSentences(texts), { priority, doc: context.element('region')?.ownerDocument })
    }
  }

  return {
    /** Takes the toasts that are visible now. */
    update: (toasts: readonly ToastRecord[]) => {
      for (const { id, version } of toasts) if (versions.get(id) !== version) due.add(id)
      versions = new Map(toasts.map(({ id, version }) => [id, version]))
      if (due.size === 0) return
      const now = Date.now()
      waitingSince ??= now
      clearTimeout(timer)
      timer = setTimeout(send, Math.min(QUIET_MS, waitingSince + LONGEST_WAIT_MS - now))
    },
    stop: () => clearTimeout(timer),
  }
}
