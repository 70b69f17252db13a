import type { Reading } from '../reading.ts'
import type { OpenView, Pressed } from './open-view.ts'

/** The item that a person has looked up, if it is still the one that is shown. */
export function lookedUpItem({ form, readings }: OpenView, { source, reading }: Pressed, capability: string) {
  const { ready, baseline } = form.get()
  const isCurrent =
    source.capability?.id === capability &&
    ready &&
    reading?.value === baseline &&
    readings.isCurrent(source.id, reading)
  return isCurrent ? baseline : undefined
}

/** The work's signal says that the person cancels it, `isCurrent` whether their item is still the one that is shown. */
export async function cancellable(
  { state, form }: OpenView,
  baseline: Reading,
  work: (signal: AbortSignal, isCurrent: () => boolean) => Promise<unknown>,
): Promise<void> {
  const running = new AbortController()
  state.change({ running })
  try {
    await work(running.signal, () => form.get().baseline === baseline)
  } finally {
    state.change({ running: undefined })
  }
}
