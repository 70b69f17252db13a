import { withSource } from '#kit/core/state/change-source.ts'
import { asActing } from '#src/lib/asked-first.ts'
import { inSession } from '#src/lib/session-scope.ts'
import { listShown } from '../components/list-shown.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { type AllowCallback, type AllowRequest, findRefusal } from './allow.ts'
import { Exploration } from './exploration.ts'

/** What belongs to the call that an agent is making. */
export type AgentCall = { readonly allow?: AllowCallback; readonly signal?: AbortSignal }
export type AgentOptions = {
  /** Decides about each change that the agent is about to make. */
  readonly allow?: AllowCallback
  /** How long that may take, in milliseconds. */
  readonly timeout?: number
  /** How many components a snapshot holds at most. */
  readonly maxRecords?: number
}

const USUAL_TIMEOUT_MS = 300_000
/** How many records an agent gets at a time. */
export const MAX_RECORDS = 100
const HIDDEN_FRAMES_MS = 32

/** The page as one agent uses it, with what its calls share; they run one at a time. */
export class AgentPage {
  readonly allow: AllowCallback | undefined
  readonly maxRecords: number
  /** What was found behind closed sections in this step. */
  exploration = new Exploration()
  call: AgentCall = {}
  readonly #timeout: number
  #shown: readonly ShownComponent[] | undefined

  constructor({ allow, timeout = USUAL_TIMEOUT_MS, maxRecords = MAX_RECORDS }: AgentOptions) {
    this.allow = allow
    this.maxRecords = maxRecords
    this.#timeout = timeout
  }

  /** The components on the page; the same list until the turn ends or the agent changes something. */
  shown(): readonly ShownComponent[] {
    if (!this.#shown) queueMicrotask(() => this.forget())
    this.#shown ??= listShown()
    return this.#shown
  }

  forget() {
    this.#shown = undefined
  }

  /** The component as it is now, while it is on the page. */
  component(ref: string): ShownComponent | undefined {
    return this.shown().find(({ entry }) => entry.ref === ref)
  }

  /** Does something to the page as the agent. */
  change<T>(work: () => T): T {
    try {
      return asActing(() => withSource('agent', work))
    } finally {
      this.forget()
    }
  }

  get isCancelled(): boolean {
    return this.call.signal?.aborted ?? false
  }

  /** Who must agree to a change: the agent's owner, then who made this call. */
  get deciders(): readonly AllowCallback[] {
    return [this.allow, this.call.allow].filter(allow => allow !== undefined)
  }

  /** Nobody answers any more once the person has gone. */
  findRefusal(request: AllowRequest): Promise<AllowCallback | undefined> {
    return findRefusal(this.deciders, request, { timeout: this.#timeout, cancel: inSession(this.call.signal) })
  }

  /** Gives the page time to render, up to so many times and for as long as it isn't settled. */
  async waitWhile(isUnsettled: () => boolean, rounds: number) {
    for (let round = 0; round < rounds && !this.isCancelled && isUnsettled(); round++) await waitForFrames()
    this.forget()
  }

  async settle() {
    await waitForFrames()
    this.forget()
  }
}

/** Two frames: React renders in the first, and what it rendered takes effect by the second. */
export function waitForFrames(): Promise<void> {
  return new Promise(resolve => {
    if (document.hidden) return void setTimeout(resolve, HIDDEN_FRAMES_MS)
    const end = () => {
      document.removeEventListener('visibilitychange', end)
      resolve()
    }
    // A page that gets hidden has no more frames.
    document.addEventListener('visibilitychange', end)
    requestAnimationFrame(() => requestAnimationFrame(end))
  })
}
