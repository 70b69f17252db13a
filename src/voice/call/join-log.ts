type Outcome = 'connected' | 'canceled' | 'failed'

/** Measures how long each stage of a join takes. */
export function joinLog() {
  const begun = performance.now()
  const stages: Record<string, number> = {}
  return {
    async time<Value>(stage: string, work: Promise<Value>): Promise<Value> {
      const from = performance.now()
      try {
        return await work
      } finally {
        stages[stage] = Math.round(performance.now() - from)
      }
    },
    end(outcome: Outcome) {
      console.info('[voice join]', { outcome, totalMs: Math.round(performance.now() - begun), stages })
    },
  }
}
export type JoinLog = ReturnType<typeof joinLog>
