import type { ViewDefinition } from './view-definition.ts'

type Composing = {
  readonly token: string
  readonly context: () => string
  readonly view: ViewDefinition
  readonly apply: () => void
}

type Prepared = { readonly token: string; readonly context: string; readonly version: number }

const CHANGED =
  'This workspace changed while the view was being prepared. Your newer selection and draft are kept. Read the current workspace and prepare the view again, or save it in the background.'

/**
 * Lets an agent put a view into a workspace once, and only while all is as it was when the agent asked for a token. To
 * repeat the same call does no harm.
 */
export function composeTokenGuard() {
  let version = 0
  let pending: Prepared | undefined
  let last: (Prepared & { readonly definition: string }) | undefined

  const holds = (prepared: Prepared | undefined, token: string, context: string) =>
    prepared?.token === token && prepared.context === context && prepared.version === version

  return {
    invalidate: () => {
      version += 1
    },
    prepare: (context: string): string => {
      const token = crypto.getRandomValues(new Uint32Array(4)).join('-')
      pending = { token, context, version }
      last = undefined
      return token
    },
    compose: ({ token, context, view, apply }: Composing): void => {
      const definition = JSON.stringify(view)
      if (last?.token === token) {
        if (last.definition === definition && holds(last, token, context())) return
        throw new Error(CHANGED)
      }
      if (!holds(pending, token, context())) throw new Error(CHANGED)
      apply()
      last = { token, definition, context: context(), version }
      pending = undefined
    },
  }
}
