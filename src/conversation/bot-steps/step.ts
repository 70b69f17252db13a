import type { ReactNode } from 'react'

/** One tool call of a bot, as a line says it. */
export type Step = {
  readonly status: StepStatus
  readonly label: ReactNode
  readonly output?: string
  /** Its name. Failed tries of a tool are folded into the one that passed. */
  readonly tool?: string
  readonly key?: string
}

export type StepStatus = 'running' | 'stopped' | 'done' | 'error'
