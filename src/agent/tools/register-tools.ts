import { errorText } from '../components/error-text.ts'
import type { AllowCallback } from '../finding/allow.ts'
import { readQueryInput } from '../snapshot/query-page.ts'
import { type Agent, insideOf } from './create-agent.ts'

/** What the browser offers pages that have tools for agents; most have no such thing. */
type ModelContext = {
  readonly registerTool: (
    tool: {
      readonly name: string
      readonly description: string
      readonly inputSchema: object
      readonly annotations: object
      readonly execute: (input: unknown, options?: { readonly signal?: AbortSignal }) => Promise<unknown>
    },
    options: { readonly signal: AbortSignal },
  ) => unknown
}

/** Offers the agent to whoever operates the browser. Each of their steps is decided by `allow`; the result ends it. */
export function registerTools(agent: Agent, { allow }: { readonly allow: AllowCallback }): () => void {
  if (typeof allow !== 'function') throw new Error('registerTools needs an `allow` that decides each step.')
  const { modelContext }: { modelContext?: ModelContext } = document as never
  const inside = insideOf(agent)
  const registration = new AbortController()
  if (!modelContext || !inside) return () => {}

  const run = async (name: string, input: unknown, signal?: AbortSignal): Promise<unknown> => {
    if (name === 'snapshot') return agent.snapshot()
    return name === 'act'
      ? inside.act(input, { allow, signal })
      : inside.query(readQueryInput(input), { allow, signal })
  }
  for (const { name, description, inputSchema } of agent.tools) {
    const annotations = {
      readOnlyHint: name === 'snapshot',
      untrustedContentHint: true,
      consequentialHint: name === 'act',
    }
    const execute = async (input: unknown, options?: { readonly signal?: AbortSignal }) => {
      try {
        return await run(name, input, options?.signal)
      } catch (error) {
        const message = errorText(error) ?? ''
        return name === 'act' ? { ok: false, error: { step: 0, message } } : { error: message }
      }
    }
    const register = async () =>
      modelContext.registerTool(
        { name, description, inputSchema, annotations, execute },
        { signal: registration.signal },
      )
    // The browser may refuse a tool; the page works without it.
    register().catch(() => {})
  }
  return () => registration.abort()
}
