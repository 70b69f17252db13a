type Plain = Record<string, unknown>
type Message =
  | { expose: string; value: unknown }
  | { call: number; args: unknown[] }
  | { answer: unknown; failure?: string }
  | { settled: number; answer: unknown; failure?: string }

/** Joins two worlds of one page. Runs as text in both; functions and promises cross as numbers. */
export function across(mine: string, theirs: string, exposed: (name: string, value: unknown) => void) {
  const functions: ((...args: unknown[]) => unknown)[] = []
  const open = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>()
  let promises = 0
  let last: { answer: unknown; failure?: string } = { answer: undefined }

  const post = (detail: Message) => void document.dispatchEvent(new CustomEvent(theirs, { detail }))
  const isPlain = (value: unknown): value is Plain =>
    typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype
  const each = (value: Plain, change: (value: unknown) => unknown) =>
    Object.fromEntries(Object.entries(value).map(([key, member]) => [key, change(member)]))
  const text = (error: unknown) => (error instanceof Error ? error.message : String(error))

  function pack(value: unknown): unknown {
    if (typeof value === 'function') {
      const known = functions.indexOf(value as never)
      return { $function: known < 0 ? functions.push(value as never) - 1 : known }
    }
    if (value instanceof Promise) {
      const settled = ++promises
      value.then(
        answer => post({ settled, answer: pack(answer) }),
        error => post({ settled, answer: undefined, failure: text(error) }),
      )
      return { $promise: settled }
    }
    if (Array.isArray(value)) return value.map(pack)
    return isPlain(value) ? each(value, pack) : value
  }

  function unpack(value: unknown): unknown {
    if (Array.isArray(value)) return value.map(unpack)
    if (!isPlain(value)) return value
    if ('$promise' in value)
      return new Promise((resolve, reject) => open.set(value.$promise as number, { resolve, reject }))
    if (!('$function' in value)) return each(value, unpack)
    return (...args: unknown[]) => {
      post({ call: value.$function as number, args: args.map(pack) }) // events are synchronous: `last` is set now
      if (last.failure !== undefined) throw new Error(last.failure)
      return unpack(last.answer)
    }
  }

  document.addEventListener(mine, event => {
    const message = (event as CustomEvent<Message>).detail
    if ('expose' in message) exposed(message.expose, unpack(message.value))
    else if ('call' in message) {
      try {
        post({ answer: pack(functions[message.call]?.(...message.args.map(unpack))) })
      } catch (error) {
        post({ answer: undefined, failure: text(error) })
      }
    } else if ('settled' in message) {
      const promise = open.get(message.settled)
      open.delete(message.settled)
      if (message.failure === undefined) promise?.resolve(unpack(message.answer))
      else promise?.reject(new Error(message.failure))
    } else last = message
  })
  return (name: string, value: unknown) => post({ expose: name, value: pack(value) })
}
