import { vi } from 'vitest'

/** Waits until the check passes, however busy the machine is. */
export const eventually = <Result>(check: () => Result): Promise<Awaited<Result>> =>
  vi.waitFor(check, { timeout: 20_000, interval: 10 }) as Promise<Awaited<Result>>
