import { injectHiddenPartStyle } from './inject-styles.ts'
import { partHandlers } from './part-handlers.ts'
import { queueIdReading, watchPartId } from './part-ids.ts'
import { holdPart, releasePart } from './part-owner.ts'
import type { Part, PartProps } from './part.ts'
import { type StoreListener, subscribeSkipping } from './store.ts'

type Binder =
  | { readonly by: 'core' }
  /** The framework listens itself to these event types, or to all. */
  | { readonly by: 'framework'; readonly attaches: ReadonlySet<string> | 'all' }

/** Gives a part its element; the result takes it away again. */
export function bindPart(part: Part, element: HTMLElement, how: Binder = { by: 'core' }): () => void {
  const { declared, owner } = part
  const { spec } = declared
  const binding = {}
  const cleanups: (() => void)[] = []
  const collect = (cleanup: (() => void) | void) => {
    if (cleanup) cleanups.push(cleanup)
  }

  holdPart(part)
  if (!part.el) owner.moveToEnd(part)
  part.el = element
  part.binding = binding
  if (declared.hides) injectHiddenPartStyle(element.ownerDocument)
  collect(listen(part, element, how))
  collect(spec.live?.attach(part, element))
  if (how.by === 'framework') collect(spec.direct?.attach(part, element))
  collect(spec.asleep?.(element, part))
  if (spec.bind) {
    const bind = () => collect(spec.bind?.(element, part))
    const binds = owner.sleep?.binds
    if (binds) collect(() => binds.delete(bind))
    if (binds) binds.add(bind)
    else bind()
  }
  if (declared.makesIds) collect(watchPartId(part, element))

  return () => {
    for (const cleanup of cleanups) cleanup()
    releasePart(part)
    if (part.binding !== binding) return
    part.binding = undefined
    part.el = undefined
    if (part.ownId) queueIdReading(part)
  }
}

function listen(part: Part, element: HTMLElement, how: Binder) {
  const attached = how.by === 'core' ? undefined : how.attaches
  const isOwn = (type: string) => attached !== 'all' && !attached?.has(type)
  if (!part.declared.eventTypes.some(isOwn)) return undefined
  const handlers = Object.entries(partHandlers(part)).filter(([type]) => isOwn(type))
  for (const [type, handler] of handlers) element.addEventListener(type, handler)
  return () => {
    for (const [type, handler] of handlers) element.removeEventListener(type, handler)
  }
}

const NONE_NAMED: ReadonlySet<string> = new Set()

/** Calls the listener for the store changes that the part selects, and holds the part meanwhile. */
export function subscribePart(part: Part, listener: StoreListener, props?: PartProps): () => void {
  const { selects } = part.declared.spec
  const stop = selects?.subscribe(part, listener, props) ?? subscribeSkipping(part.store, NONE_NAMED, listener)
  let held = true
  holdPart(part)
  return () => {
    if (!held) return
    held = false
    stop()
    releasePart(part)
  }
}
