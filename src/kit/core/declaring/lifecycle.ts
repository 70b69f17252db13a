import type { ComponentInstance } from './component-instance.ts'
import { registerInstance, unregisterInstance } from './instance-hooks.ts'

/** Runs when the instance starts; the result runs when it stops. */
export type Start = () => (() => void) | void

let collecting: Start[] | undefined
let isDeferring = false

/** Adds to what starts with the instance that is being made. */
export function onStart(start: Start) {
  if (!collecting) throw new Error('onStart works only while an instance is being made.')
  collecting.push(start)
}

/** What starts and stops with an instance. */
export class LifecycleScope {
  isStarted = false
  hasEnded = false
  #starts: readonly Start[] = NONE
  #stops: (() => void)[] | undefined = undefined

  /** Runs the function; what calls `onStart` meanwhile belongs to the scope. */
  collect(make: () => void) {
    const outer = collecting
    const starts: Start[] = []
    collecting = starts
    try {
      make()
    } finally {
      collecting = outer
    }
    if (starts.length === 0) return
    this.#starts = [...this.#starts, ...starts]
    if (this.isStarted) this.#run(starts)
  }

  start() {
    this.isStarted = true
    this.#run(this.#starts)
  }

  stop() {
    const stops = this.#stops
    this.isStarted = false
    this.#stops = undefined
    stops?.forEach(stop => stop())
  }

  /** Nothing starts any more. */
  end() {
    this.stop()
    this.hasEnded = true
    this.#starts = NONE
  }

  #run(starts: readonly Start[]) {
    for (const start of starts) {
      const stop = start()
      if (stop) (this.#stops ??= []).push(stop)
    }
  }
}

const NONE: readonly Start[] = []

export function startInstance(instance: ComponentInstance) {
  if (instance.scope.isStarted || instance.scope.hasEnded) return
  instance.scope.start()
  registerInstance(instance)
}

export function stopInstance(instance: ComponentInstance) {
  if (!instance.scope.isStarted) return
  instance.scope.stop()
  unregisterInstance(instance)
}

/** A new instance starts with the one that is being made around it, else at once. */
export function startWhenMade(instance: ComponentInstance) {
  if (collecting) {
    collecting.push(() => {
      startInstance(instance)
      return () => stopInstance(instance)
    })
  } else if (!isDeferring && typeof document !== 'undefined') startInstance(instance)
}

/** Instances made by the function wait for `startInstance`. */
export function deferStarts<T>(fn: () => T): T {
  const outer = isDeferring
  isDeferring = true
  try {
    return fn()
  } finally {
    isDeferring = outer
  }
}
