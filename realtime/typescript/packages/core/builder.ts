import type { Schema } from './schema.ts'

/** What is decided about a procedure besides its work, each at most once. */
const CONCERNS = ['authn', 'authz', 'input', 'output', 'errors', 'analytics', 'mcp', 'cli', 'aiTool'] as const
type Concern = (typeof CONCERNS)[number]

/** `via` names the profile that it came from. */
type Decision = { readonly kind: string; readonly via?: string; readonly [detail: string]: unknown }
type Decisions = { readonly [Name in Concern]?: Decision }
type Details = Readonly<Record<string, unknown>>
type Reason = { readonly reason?: string }
type Handler = (...args: never[]) => unknown

interface Deciding<Self> {
  readonly name: string
  /** Takes over all decisions of a profile. */
  use(profile: Profile): Self
  auth(provider: unknown): Self
  noAuth(options?: Reason): Self
  authz(options?: { readonly policy?: unknown; readonly check?: unknown }): Self
  noAuthz(options?: Reason): Self
  input(schema: Schema): Self
  noInput(): Self
  output(schema: Schema): Self
  errors(map: Details): Self
  noErrors(options?: Reason): Self
  analytics(spec: Details): Self
  noAnalytics(options?: Reason): Self
  mcp(spec: Details): Self
  noMcp(options?: Reason): Self
  cli(spec: Details): Self
  noCli(options?: Reason): Self
  aiTool(spec: Details): Self
  noAiTool(options?: Reason): Self
}

export interface Profile extends Deciding<Profile> {
  readonly '~realtime': 'profile'
  readonly '~state': Readonly<Record<string, never>>
  readonly decisions: Decisions
}

export interface ProcedureBuilder extends Deciding<ProcedureBuilder> {
  readonly '~realtime': 'builder'
  handler<H extends Handler>(handler: H): Procedure<H>
}

export type Procedure<H extends Handler = Handler> = {
  readonly '~realtime': 'procedure'
  readonly name: string
  readonly decisions: Decisions
  /** In the order of their use. */
  readonly profiles: readonly string[]
  readonly handler: H
}

export const createProcedures = () => ({
  procedure: (name: string): ProcedureBuilder => buildProcedure(name, {}, []),
  profile: (name: string): Profile => buildProfile(name, {}),
})

export const { procedure, profile } = createProcedures()

function buildProfile(name: string, decisions: Decisions): Profile {
  const next = (more: Decisions) => buildProfile(name, more)
  return { '~realtime': 'profile', '~state': {}, decisions, ...deciding(`profile "${name}"`, name, decisions, next) }
}

function buildProcedure(name: string, decisions: Decisions, profiles: readonly string[]): ProcedureBuilder {
  const label = `procedure "${name}"`
  const next = (more: Decisions, used?: string) =>
    buildProcedure(name, more, used === undefined ? profiles : [...profiles, used])
  return {
    '~realtime': 'builder',
    ...deciding(label, name, decisions, next),
    handler(handler) {
      if (typeof handler !== 'function') throw new Error(`${label}: handler() needs a function`)
      return Object.freeze({ '~realtime': 'procedure', name, decisions: { ...decisions }, profiles, handler })
    },
  }
}

/** The steps that procedures and profiles share. Each gives a new value, so one start can be continued in two ways. */
function deciding<Self>(
  label: string,
  name: string,
  decisions: Decisions,
  next: (decisions: Decisions, profile?: string) => Self,
): Deciding<Self> {
  const decide = (concern: Concern, decision: Decision) => {
    const known = decisions[concern]
    if (known) {
      const origin = known.via === undefined ? '' : ` by profile "${known.via}"`
      throw new Error(`${label}: ${concern} is already decided${origin}`)
    }
    return next({ ...decisions, [concern]: decision })
  }
  const without = (concern: Concern) => (options?: Reason) => decide(concern, { kind: 'none', reason: options?.reason })
  const offer = (concern: Concern, kind: string) => (spec: Details) => decide(concern, { ...spec, kind })

  return {
    name,
    use(used) {
      if (used?.['~realtime'] !== 'profile') throw new Error(`${label}: use() takes a profile made with profile(name)`)
      const taken: { [Name in Concern]?: Decision } = { ...decisions }
      for (const concern of CONCERNS) {
        const decision = used.decisions[concern]
        if (!decision) continue
        if (taken[concern]) throw new Error(`${label}: ${concern} is decided here and in profile "${used.name}"`)
        taken[concern] = { ...decision, via: decision.via ?? used.name }
      }
      return next(taken, used.name)
    },
    auth: provider => decide('authn', { kind: 'auth', provider }),
    noAuth: without('authn'),
    authz: ({ policy, check } = {}) => decide('authz', { kind: 'policy', policy, check }),
    noAuthz: without('authz'),
    input: schema => decide('input', { kind: 'schema', schema }),
    noInput: () => decide('input', { kind: 'none' }),
    output: schema => decide('output', { kind: 'schema', schema }),
    errors: map => decide('errors', { kind: 'map', map }),
    noErrors: without('errors'),
    analytics: offer('analytics', 'event'),
    noAnalytics: without('analytics'),
    mcp: offer('mcp', 'tool'),
    noMcp: without('mcp'),
    cli: offer('cli', 'command'),
    noCli: without('cli'),
    aiTool: offer('aiTool', 'tool'),
    noAiTool: without('aiTool'),
  }
}
