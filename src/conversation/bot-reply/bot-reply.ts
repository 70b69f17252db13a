import type { Ask } from '#modules/ask/data.ts'
import type { StepStatus } from '../bot-steps/step.ts'

/** What a bot answers. It grows while the bot works. */
export type BotReply = {
  readonly status: 'thinking' | 'streaming' | 'done' | 'error'
  readonly parts: readonly ReplyPart[]
  /** Name and id of the person whom the bot works for. */
  readonly for: string
  readonly for_id: string
  /** Which model answered, and why. */
  readonly routing?: { readonly model: string; readonly fallback?: boolean; readonly reason?: string }
  readonly model?: string
  /** One of the place's own workers answers, not a bot. */
  readonly helper?: 'coordinator' | 'thread' | 'setup'
  readonly error?: string
  /** It failed on a limit of the plan. */
  readonly cap?: boolean
  readonly stopped?: { readonly by: string }
  readonly undo?: 'ready' | 'undoing' | 'done'
  /** The payer is over their plan. */
  readonly crossed?: Omit<OverPlan, 'server'> & { readonly payer: string }
  /** When the bot last showed that it is alive, in epoch milliseconds. */
  readonly beat?: number
}

/** Which allowances are used up. */
export type OverPlan = {
  readonly ai?: boolean
  readonly sandbox?: boolean
  readonly credits?: boolean
  /** The credits are running low. */
  readonly low?: boolean
  /** The server pays, not this person. */
  readonly server?: boolean
}

export type ReplyPart = { [Type in keyof ReplyParts]: { readonly type: Type } & ReplyParts[Type] }[keyof ReplyParts]

export type ReplyPartOf<Type extends keyof ReplyParts> = Extract<ReplyPart, { type: Type }>

type ReplyParts = {
  text: { readonly text: string }
  step: {
    /** Such as `exec` or `web.fetch`. */
    readonly tool: string
    readonly arg?: string
    readonly status: StepStatus
    readonly output?: string
    readonly did?: string
    readonly doing?: string
  }
  ask: {
    readonly id: string
    readonly request: string
    readonly reason?: string
    readonly options: readonly AskOption[]
    readonly status: Ask['state']
    readonly value?: string
    readonly by?: string
    readonly outcome?: string
  }
  approval: {
    readonly key: string
    readonly what: string
    readonly command: string
    readonly why: string
    /** Any other than the first two means declined. */
    readonly status: string
    readonly by?: string
    readonly unasked?: boolean
  }
  plan: { readonly steps: readonly PlanStep[] }
  profile: {
    readonly name: string
    readonly face: string
    readonly job: string
    readonly tone: string
    readonly place?: string
    /** `draft` until the bot is made. */
    readonly status: string
    readonly link?: string
  }
  preview: { readonly title: string; readonly url: string; readonly gone?: boolean }
  /** A page of the server as `app:<page>`, or an address. */
  open: { readonly link: string; readonly label: string }
  /** Messages of a surface that the bot draws, checked where it is drawn. */
  ui: { readonly messages: readonly unknown[] }
  screen: Readonly<Record<never, never>>
}

type AskOption = {
  readonly value: string
  readonly label: string
  readonly consequence?: string
  readonly recommended?: boolean
}

export type PlanStep = { readonly text: string; readonly status: 'done' | 'active' | 'pending' | 'queued' }
