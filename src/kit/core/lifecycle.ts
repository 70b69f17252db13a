/** Runs when the instance starts; the result runs when it stops. */
export type Start = () => (() => void) | void
/** What starts and stops with an instance. */
export type LifecycleScope = {
  readonly starts: Start[]
  /** There while the instance is started. */
  stops: (() => void)[] | undefined
}
type Scoped = { readonly scope: LifecycleScope }

let collecting: Start[] | undefined
let isDeferring = false

/** Adds to what starts with the instance that is being made. */
export function onStart(start: Start) {
  if (!collecting) throw new Error('onStart works only while an instance is being made.')
  collecting.push(start)
}

/** Runs the function; what calls `onStart` meanwhile starts with the scope. */
export function collectStarts<T>(scope: LifecycleScope, make: () => T): T {
  const outer = collecting
  const starts: Start[] = []
  collecting = starts
  try {
    return make()
  } finally {
    collecting = outer
    scope.starts.push(...starts)
    if (scope.stops) run(scope.stops, starts)
  }
}

/** A new instance starts with the one that is being made around it, else at once. */
export function startWhenMade(instance: Scoped) {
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

export function startInstance({ scope }: Scoped) {
  if (scope.stops) return
  scope.stops = []
  run(scope.stops, [...scope.starts])
}

export function stopInstance({ scope }: Scoped) {
  const { stops = [] } = scope
  scope.stops = undefined
  for (const stop of stops) stop()
}

function run(stops: (() => void)[], starts: readonly Start[]) {
  for (const start of starts) {
    const stop = start()
    if (stop) stops.push(stop)
  }
}
