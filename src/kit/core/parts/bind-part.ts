import { injectHiddenPartStyle } from './inject-styles.ts'
import { partHandlers } from './part-handlers.ts'
import { queueIdReading, watchPartId } from './part-ids.ts'
import { holdPart, releasePart } from './part-owner.ts'
import type { Part, PartProps } from './part.ts'
import { type StoreListener, subscribeSkipping } from '../state/store.ts'

type Binder =
  | { readonly by: 'core' }
  /** The framework listens itself to these event types, or to all. */
  | { readonly by: 'framework'; readonly attaches: ReadonlySet<string> | 'all' }

/** Gives a part its element; the result takes it away again. */
export function bindPart(part: Part, element: HTMLElement, how: Binder = { by: 'core' }): () => void {
  const { declared, owner } = part
  const { spec } = declared
  const cleanups: (() => void)[] = []
  const unbind = () => {
    for (const cleanup of cleanups) cleanup()
    releasePart(part)
    if (part.unbind !== unbind) return
    part.unbind = undefined
    part.el = undefined
    if (part.ownId) queueIdReading(part)
  }

  holdPart(part)
  if (!part.el) owner.parts.moveToEnd(part)
  part.el = element
  part.unbind = unbind
  if (declared.hides) injectHiddenPartStyle(element.ownerDocument)
  listen(part, element, how, cleanups)
  collect(cleanups, spec.live?.attach(part, element))
  if (how.by === 'framework') collect(cleanups, spec.direct?.attach(part, element))
  collect(cleanups, spec.asleep?.(element, part))
  if (!owner.sleep) collect(cleanups, spec.bind?.(element, part))
  else if (spec.bind) {
    const binds = (owner.sleep.binds ??= new Set())
    const bind = () => collect(cleanups, spec.bind?.(element, part))
    binds.add(bind)
    cleanups.push(() => binds.delete(bind))
  }
  if (declared.makesIds) cleanups.push(watchPartId(part, element))
  return unbind
}

function collect(cleanups: (() => void)[], cleanup: (() => void) | void) {
  if (cleanup) cleanups.push(cleanup)
}

function listen(part: Part, element: HTMLElement, how: Binder, cleanups: (() => void)[]) {
  for (const type of part.declared.eventTypes) {
    if (how.by === 'framework' && (how.attaches === 'all' || how.attaches.has(type))) continue
    const handler = partHandlers(part)[type]
    if (!handler) continue
    element.addEventListener(type, handler)
    cleanups.push(() => element.removeEventListener(type, handler))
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
