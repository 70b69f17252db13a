import type { CommandName, CommandOutput } from '#core/command-types.ts'
import { ops } from '#modules/ops/contract.ts'
import { createContractClient } from '#frontend/live/contract-call.ts'
import type { ModulesConnection } from '#src/backend/modules/modules-live.tsx'

type Ops = typeof ops
type Answer<Name extends CommandName<Ops>> = CommandOutput<Ops, Name>

/** So many users, servers and tenants are there to look through. */
export const MOST_LOADED = 100

export type GrowthWindow = 7 | 14 | 30

/** All that the console shows, as one load has read it. */
export type OpsData = {
  readonly overview: Answer<'overview'>
  readonly flags: Answer<'listFlags'>['items']
  readonly errors: Answer<'listErrors'>['items']
  readonly hourlyErrorTotals: readonly number[]
  readonly triage: Answer<'listTriageRuns'>
  /** Newest first. */
  readonly audit: Answer<'listAudit'>['items']
  readonly users: Answer<'listUsers'>['items']
  readonly servers: Answer<'listServers'>['items']
  readonly tenants: Answer<'listTenants'>['items']
  readonly telemetry: Answer<'telemetry'>
}

export const opsClient = (client: ModulesConnection['client']) => createContractClient(client, ops)
type OpsClient = ReturnType<typeof opsClient>

/** Everything or nothing: half a console would look as if the rest were well. */
export async function loadOpsData(client: OpsClient, windowDays: GrowthWindow): Promise<OpsData> {
  const [overview, flags, errors, triage, audit, users, servers, tenants, telemetry] = await Promise.all([
    client.overview({}),
    client.listFlags({}),
    client.listErrors({ limit: 50 }),
    client.listTriageRuns({ limit: 100 }),
    client.listAudit({ limit: 100 }),
    client.listUsers({ limit: MOST_LOADED }),
    client.listServers({ limit: MOST_LOADED }),
    client.listTenants({ limit: MOST_LOADED }),
    client.telemetry({ windowDays }),
  ])
  return {
    overview,
    flags: flags.items,
    errors: errors.items,
    hourlyErrorTotals: errors.hourlyTotals,
    triage,
    audit: audit.items,
    users: users.items,
    servers: servers.items,
    tenants: tenants.items,
    telemetry,
  }
}
