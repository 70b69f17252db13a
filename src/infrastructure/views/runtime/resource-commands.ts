import type { OperationHistoryResult } from './operation-history-result.ts'
import type { OperationPreview } from './operation-preview.ts'

/** One operation that a resource's connection offers. */
export type ResourceCommand = {
  readonly id: string
  readonly version: string
  readonly title: string
  readonly description: string
  readonly effect: 'read' | 'write'
  readonly inputSchema: unknown
  readonly permissionEvidence?: { readonly status: string; readonly acceptedAnyOf: readonly string[] }
  readonly executionPolicy?: { readonly mode: string; readonly reason: string; readonly effectEvidence: string }
}

/** Why a command can't be offered. */
export type CommandProblem =
  | 'installation_not_configured'
  | 'provider_identity_unavailable'
  | 'schema_unavailable'
  | 'schema_incompatible'

/** One page of a resource's commands. */
export type CommandCatalog = {
  readonly nodeId: string
  readonly binding: string
  readonly operations: readonly ResourceCommand[]
  readonly available?: boolean
  readonly reason?: string
  readonly unavailable?: readonly { readonly id?: string; readonly reason: CommandProblem }[]
  readonly nextOffset: number | null
}

export type CommandRunResult = { readonly checkedAt: number; readonly data: unknown }

type CommandRef = Pick<ResourceCommand, 'id' | 'version'>
type CommandInput = Readonly<Record<string, unknown>>

/** Reaches the commands of resources, where there is a way to them. */
export type ResourceCommandsGateway = {
  readonly list: (nodeId: string, search: string, offset: number) => Promise<CommandCatalog>
  readonly history: (nodeId: string, recordId?: string) => Promise<OperationHistoryResult>
  readonly run: (
    nodeId: string,
    command: CommandRef,
    input: CommandInput,
    byAgent: boolean,
    confirmed: boolean,
    binding: string,
    proposal?: string,
  ) => Promise<CommandRunResult>
  readonly preview?: (
    nodeId: string,
    command: CommandRef,
    input: CommandInput,
    byAgent: boolean,
    binding: string,
  ) => Promise<OperationPreview>
}
