import { ComponentHandle } from './component-handle.ts'
import type { ComponentInstance } from '../declaring/component-instance.ts'
import type { AnyFactory } from '../declaring/define-component.ts'
import { createFlushQueue } from '../state/flush-queue.ts'
import { deferStarts, startInstance, stopInstance } from '../declaring/lifecycle.ts'
import type { AnyProps } from './merge-props.ts'
import { inStep, outerHandles, PendingOptions } from './pending-options.ts'

/** How often it is checked whether the element of an unmounted component has left the page. */
const CHECK_MS = 1000

/** Where the page keeps the mount. */
export type MountBox<F extends AnyFactory> = { current: ComponentMount<F> | undefined }

/** One use of a component on the page. */
export class ComponentMount<F extends AnyFactory = AnyFactory> {
  readonly #factory: F
  readonly #instance: ReturnType<F>
  /** The handle and the options of the newest render that reached the page. */
  #handle: ComponentHandle<F>
  #options: AnyProps | undefined
  readonly #box: MountBox<F>
  #mounts = 0
  #isDestroyed = false

  constructor(factory: F, id: string, options: AnyProps, box: MountBox<F>) {
    // A controller gets the api only once the instance has started.
    const given = { ...options, id, controller: undefined } as Parameters<F>[0]
    const instance = deferStarts(() => factory(given)) as ReturnType<F>
    this.#factory = factory
    this.#box = box
    this.#instance = instance
    this.#handle = new ComponentHandle(factory, instance)
    const isComplete = !options.controller && !(instance.derives && instance.preview(options))
    this.#options = isComplete ? options : undefined
  }

  /** The handle to render with: a new one when the options change what is shown. */
  render(options: AnyProps): ComponentHandle<F> {
    const outers = outerHandles(options)
    if (options === this.#options && outers.length === 0) return this.#handle
    const instance = this.#instance
    const state = inStep(outers, () => instance.preview(options))
    if (!state) return this.#handle
    return new ComponentHandle(this.#factory, instance, new PendingOptions(instance, options, outers, state))
  }

  /** The render reached the page: its options hold. */
  show(handle: ComponentHandle<F>, options: AnyProps) {
    if (this.#isDestroyed) return
    if (handle !== this.#handle) handle.pending?.apply()
    else {
      const outers = outerHandles(options)
      if (options !== this.#options || outers.length > 0) inStep(outers, () => this.#instance.setOptions(options))
    }
    this.#handle = handle
    this.#options = options
  }

  /** Starts the instance; the result lets it go, unless it is mounted again in the same turn. */
  mount(renderAgain: () => void): () => void {
    if (this.#isDestroyed) {
      // A hidden part of the page came back after its instance was destroyed.
      this.#box.current = this.#revive()
      renderAgain()
    } else startInstance(this.#instance)
    this.#mounts++
    return () => {
      this.#mounts--
      queueLeave(this)
    }
  }

  /** Stops the instance, and destroys it once its element has left the page. */
  leave() {
    if (this.#mounts > 0 || this.#isDestroyed) return
    stopInstance(this.#instance)
    if (!this.#instance.element) reclaimed?.register(this, this.#instance)
    else if (!this.destroyWhenGone()) watchLeaving(this)
  }

  /** A new use, with the state that the page had left to the component. */
  #revive(): ComponentMount<F> {
    const { id } = this.#instance
    const options: Record<string, unknown> = { ...this.#options }
    for (const [key, value] of Object.entries(this.#instance.get())) {
      const initial = `default${key.charAt(0).toUpperCase()}${key.slice(1)}`
      if (initial in this.#factory.options && options[key] === undefined) options[initial] = value
    }
    return new ComponentMount(this.#factory, id, options, this.#box)
  }

  /** Destroys the instance once its element has left the page; whether that has happened. */
  destroyWhenGone(): boolean {
    if (this.#mounts > 0) return true
    if (this.#instance.element?.isConnected) return false
    this.#isDestroyed = true
    this.#instance.destroy()
    return true
  }
}

const queueLeave = createFlushQueue<ComponentMount>(mount => mount.leave())

/** Without an element, only the garbage collector knows when the page is done with a component. */
const reclaimed =
  typeof FinalizationRegistry === 'undefined'
    ? undefined
    : new FinalizationRegistry<ComponentInstance>(instance => instance.destroy())

const leaving = new Set<ComponentMount>()

function watchLeaving(mount: ComponentMount) {
  if (leaving.size === 0) setTimeout(checkLeaving, CHECK_MS)
  leaving.add(mount)
}

function checkLeaving() {
  for (const mount of leaving) if (mount.destroyWhenGone()) leaving.delete(mount)
  if (leaving.size > 0) setTimeout(checkLeaving, CHECK_MS)
}
