/** Calls a listener. What it throws is logged, and ends neither the stream that speaks nor the other listeners. */
export function safely(call: () => void): void {
  try {
    call()
  } catch (error) {
    console.error('live: a listener failed', error)
  }
}
