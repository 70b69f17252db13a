import { EventEmitter } from 'node:events'

/**
 * Makes a missing member say its name, so that an ability that the stand-in lacks is seen at once.
 * The check sits behind the target's own members: it costs nothing until one is missing.
 */
export function strict<Target extends object>(name: string, target: Target): Target {
  const parent: object = Object.getPrototypeOf(target)
  return Object.setPrototypeOf(
    target,
    guarded(parent, member => new Error(`The desktop stand-in has no ${name}.${member}`)),
  )
}

/** The same for a class: its own members and those of its objects. */
export function strictClass<Class extends abstract new (...args: never[]) => object>(target: Class): Class {
  strict(target.name, target.prototype)
  return strict(target.name, target)
}

/** The real shell's objects refuse every call from their end on, also in the listeners of that end. */
export function markDestroyed(target: EventEmitter): void {
  Object.setPrototypeOf(target, destroyed)
}

const destroyed = Object.create(
  guarded(EventEmitter.prototype, () => new TypeError('Object has been destroyed')),
  { isDestroyed: { value: () => true } },
)

function guarded(parent: object, error: (member: string) => Error): object {
  return new Proxy(parent, {
    get(object, member, receiver) {
      if (typeof member === 'symbol' || member in object || PROBED.has(member)) {
        return Reflect.get(object, member, receiver)
      }
      throw error(member)
    },
  })
}

/** What promises, test runners and the console look for on any object. */
const PROBED = new Set([
  'then',
  'toJSON',
  'asymmetricMatch',
  'nodeType',
  'tagName',
  '$$typeof',
  'href',
  'default',
  '__esModule',
  'transform', // the right-click menu, on its items
])
