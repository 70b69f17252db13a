/** Runs calls one after the other; a failed one doesn't stop the next. */
export function createCallQueue() {
  let last: Promise<unknown> = Promise.resolve()
  return <T>(call: () => Promise<T>): Promise<T> => {
    const result = last.then(call)
    last = result.catch(() => {})
    return result
  }
}
