import type { ComponentContext } from './declaration.ts'
import { onStart } from './lifecycle.ts'
import { valueAt } from '../state/store.ts'

const ATTACH = Symbol.for('ui-sdk.controller.attach')
const DETACH = Symbol.for('ui-sdk.controller.detach')
const ATTACHED = Symbol.for('ui-sdk.controller.attached')

/**
 * Stands for a component's api outside the component. While none is attached, every member is an operation that does
 * nothing: the controller can't know which ones will be values.
 */
export type Controller<Api extends object = object> = {
  readonly [K in Exclude<keyof Api, 'internal' | 'subscribe'>]: Api[K] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Result | undefined
    : Api[K] | (() => undefined)
} & {
  /** Calls the listener for what the api reports, and when an api comes or goes. */
  readonly subscribe: (listener: () => void) => () => void
}
type Attachable = {
  readonly [ATTACH]: (api: object) => void
  readonly [DETACH]: (api: object) => void
  readonly [ATTACHED]: boolean
}
type Method = (...args: unknown[]) => unknown

export function createController<Api extends object>(): Controller<Api> {
  let attached: object | undefined
  /** Each listener with what ends its subscription to the attached api. */
  const listeners = new Map<() => void, () => unknown>()
  const forwarders = new Map<string, Method>()

  const follow = (listener: () => void) => {
    const stop = call(attached, 'subscribe', [listener])
    listeners.set(listener, () => isMethod(stop) && stop())
  }
  const replace = (api: object | undefined) => {
    attached = api
    for (const [listener, stop] of listeners) {
      stop()
      follow(listener)
    }
    Array.from(listeners.keys()).forEach(listener => listener())
  }
  const forwarder = (name: string): Method => {
    const forward: Method = forwarders.get(name) ?? ((...args) => call(attached, name, args))
    forwarders.set(name, forward)
    return forward
  }

  const own: Attachable & Pick<Controller, 'subscribe'> = {
    subscribe: listener => {
      if (!listeners.has(listener)) follow(listener)
      return () => {
        listeners.get(listener)?.()
        listeners.delete(listener)
      }
    },
    [ATTACH]: api => {
      if (api !== attached) replace(api)
    },
    [DETACH]: api => {
      if (api === attached) replace(undefined)
    },
    get [ATTACHED]() {
      return attached !== undefined
    },
  }
  const isOffered = (name: string | symbol) =>
    attached !== undefined && name !== 'internal' && Object.hasOwn(attached, name)

  return new Proxy({} as Controller<Api>, {
    get: (_, name) => {
      if (Object.hasOwn(own, name)) return Reflect.get(own, name)
      if (typeof name === 'symbol' || HIDDEN.has(name) || name in Object.prototype) return undefined
      const value = attached && valueAt(attached, name)
      const isOperation = attached ? isMethod(value) : /^[a-z]/.test(name)
      return isOperation ? forwarder(name) : value
    },
    has: (_, name) => isOffered(name),
    ownKeys: () => Reflect.ownKeys(attached ?? {}).filter(isOffered),
    getOwnPropertyDescriptor: (_, name) =>
      isOffered(name)
        ? { configurable: true, enumerable: true, value: Reflect.get(attached ?? {}, name) as unknown }
        : undefined,
  })
}

/** Attaches the api to the controller that the options hold, for as long as the instance is started. */
export function serveController(context: ComponentContext, api: object) {
  let controller = controllerIn(context.options())
  let isStarted = false
  onStart(() => {
    isStarted = true
    controller?.[ATTACH](api)
    return () => {
      isStarted = false
      controller?.[DETACH](api)
    }
  })
  context.onOptions(next => {
    const given = controllerIn(next)
    if (given === controller) return
    controller?.[DETACH](api)
    controller = given
    if (isStarted) given?.[ATTACH](api)
  })
}

/** With a `then`, a controller would pass for a promise. */
const HIDDEN = new Set(['internal', 'then', 'toJSON'])

const isMethod = (value: unknown): value is Method => typeof value === 'function'

function call(api: object | undefined, name: string, args: unknown[]): unknown {
  const method = api && valueAt(api, name)
  return isMethod(method) ? Reflect.apply(method, api, args) : undefined
}

function controllerIn(options: object): Attachable | undefined {
  const controller = valueAt(options, 'controller') as Attachable | null | undefined
  return controller?.[ATTACH] ? controller : undefined
}
