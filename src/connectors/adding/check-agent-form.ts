import type { Auth } from '#modules/connector/data.ts'
import type { ConnectorRowData } from '../connector-source.ts'
import { isSecureLink, takenProblem } from './check-connector.ts'

export type AgentDraft = {
  readonly url: string
  readonly name: string
  readonly authKind: 'none' | 'token' | 'apiKey'
  /** It carries the API key. */
  readonly header: string
  /** The bearer token or the API key. */
  readonly token: string
}

export const DEFAULT_HEADER = 'X-API-Key'

type CheckedAgent =
  | { readonly problem: string }
  | {
      readonly problem?: undefined
      readonly name: string
      readonly url: string
      readonly auth: Auth
      readonly token?: string
    }

export const agentLinkProblem = (url: string): string | undefined =>
  isSecureLink(url.trim()) ? undefined : 'The agent link starts with https://.'

export function checkAgentForm(draft: AgentDraft, taken: readonly ConnectorRowData[]): CheckedAgent {
  const { authKind } = draft
  const [name, url, token] = [draft.name.trim(), draft.url.trim(), draft.token.trim()]
  const problem = agentLinkProblem(url) ?? (name ? takenProblem(name, taken) : 'Give the agent a name.')
  if (problem) return { problem }
  if (authKind === 'none') return { name, url, auth: { kind: 'none' } }
  if (authKind === 'token') {
    if (!token) return { problem: 'Paste a bearer token, or choose None.' }
    return { name, url, auth: { kind: 'token' }, token }
  }
  const header = draft.header.trim() || DEFAULT_HEADER
  if (!/^[a-z][a-z\d-]{0,63}$/i.test(header)) return { problem: 'Use a valid HTTP header name, such as X-API-Key.' }
  if (!token) return { problem: 'Paste an API key, or choose None.' }
  return { name, url, auth: { kind: 'apiKey', header }, token }
}
