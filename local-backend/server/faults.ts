import { z } from '#core/zod.ts'

export const Fault = z.strictObject({
  /** Every address that begins with it. */
  path: z.string(),
  times: z.int().min(1).default(1),
  delayMs: z.int().min(0).default(0),
  /** Answers this in place of doing the work. */
  status: z.int().optional(),
  headers: z.record(z.string(), z.string()).optional(),
  body: z.unknown().optional(),
  /** The connection ends before or after the work is done. */
  cut: z.enum(['before', 'after']).optional(),
})
export type Fault = z.input<typeof Fault>

/** What shall go wrong next. Each fault serves as many requests as it says. */
export function createFaults() {
  const waiting: z.output<typeof Fault>[] = []
  return {
    add: (fault: Fault) => void waiting.push(Fault.parse(fault)),
    take(path: string) {
      const index = waiting.findIndex(fault => path.startsWith(fault.path))
      const fault = waiting[index]
      if (fault && --fault.times === 0) waiting.splice(index, 1)
      return fault
    },
  }
}
export type Faults = ReturnType<typeof createFaults>
