type Tagged = { $: string; value: unknown }

export type Wire = ReturnType<typeof wire>

/**
 * What a page and the main process send each other, as text: JSON, and tags for what JSON loses.
 * Runs as text in the page too, so it uses nothing from outside.
 */
export function wire() {
  const tag = ($: string, value: unknown): Tagged => ({ $, value })
  const view = (bytes: ArrayBufferView) => new Uint8Array(bytes.buffer, bytes.byteOffset, bytes.byteLength)

  function pack(value: unknown): unknown {
    if (value === undefined) return tag('undefined', null)
    if (typeof value === 'bigint' || (typeof value === 'number' && !Number.isFinite(value))) {
      return tag(typeof value, String(value))
    }
    if (typeof value === 'function' || typeof value === 'symbol' || value instanceof Promise) {
      throw new Error('An object could not be cloned.')
    }
    if (typeof value !== 'object' || value === null) return value
    if (Array.isArray(value)) return value.map(pack)
    if (value instanceof Date) return tag('date', value.getTime())
    if (value instanceof Map) return tag('map', Array.from(value, pack))
    if (value instanceof Set) return tag('set', Array.from(value, pack))
    if (value instanceof Error) return tag('error', { name: value.name, message: value.message, stack: value.stack })
    if (value instanceof ArrayBuffer) return tag('buffer', toText(new Uint8Array(value)))
    if (ArrayBuffer.isView(value)) return tag('bytes', toText(view(value)))
    const members = Object.fromEntries(Object.entries(value).map(([key, member]) => [key, pack(member)]))
    return '$' in members ? tag('object', members) : members
  }

  function unpack(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value
    if (Array.isArray(value)) return value.map(unpack)
    if (!('$' in value)) return unpackMembers(value)
    const { $, value: inner } = value as Tagged
    if ($ === 'undefined') return undefined
    if ($ === 'bigint') return BigInt(inner as string)
    if ($ === 'number') return Number(inner)
    if ($ === 'date') return new Date(inner as number)
    if ($ === 'map') return new Map(unpack(inner) as [unknown, unknown][])
    if ($ === 'set') return new Set(unpack(inner) as unknown[])
    if ($ === 'error') return Object.assign(new Error(), inner)
    if ($ === 'buffer') return toBytes(inner as string).buffer
    if ($ === 'bytes') return toBytes(inner as string)
    return unpackMembers(inner as object)
  }

  const unpackMembers = (value: object) =>
    Object.fromEntries(Object.entries(value).map(([key, member]) => [key, unpack(member)]))

  // `btoa` takes one character a byte, and a call only so many arguments.
  function toText(bytes: Uint8Array): string {
    let text = ''
    for (let at = 0; at < bytes.length; at += 8192) text += String.fromCharCode(...bytes.subarray(at, at + 8192))
    return btoa(text)
  }
  const toBytes = (text: string) => Uint8Array.from(atob(text), character => character.charCodeAt(0))

  return {
    write: (value: unknown) => JSON.stringify(pack(value)),
    read: (text: string) => unpack(JSON.parse(text)),
  }
}
