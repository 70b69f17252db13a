import type { InfrastructureTransferDownload } from '#src/lib/infrastructure-image-transfer.ts'
import type { OperationInput } from '../format/operation-input.ts'
import type { ViewDefinition } from '../format/view-definition.ts'
import type { ViewsRecord } from '../format/views-record.ts'
import type { ViewRequestDrafts } from '../workspace/view-request-drafts.ts'
import type { OperationPreview } from './operation-preview.ts'
import type { Reading } from './reading.ts'
import type { ResourceCatalog } from './resource-catalog.ts'
import type { ResourceCommandsGateway } from './resource-commands.ts'
import type { RelayObservation, TurnKeyRef } from './turn-key.ts'

type ImageDownloadRequest = Omit<InfrastructureTransferDownload, 'groupId'>

/** A view that was made for a request, with the revision of the saved views that it was made over. */
export type GeneratedView = { readonly view: ViewDefinition; readonly revision: number }

/** Remembers which item a view's lookup has found. */
export type LookupSelections = {
  readonly read: (view: ViewDefinition) => string | undefined
  readonly write: (view: ViewDefinition, value: string | undefined) => void
}

/** What views do outside of the page. A screen hides what an optional member would serve. */
export type ViewsOperations = {
  readonly onRead: (viewId: string, sourceId: string, revision: number) => Promise<Reading>
  readonly onAction: (
    viewId: string,
    actionId: string,
    revision: number,
    input: OperationInput,
    byAgent: boolean,
    confirmed: boolean,
    expectedBinding?: string,
    proposal?: string,
  ) => Promise<Reading>
  readonly onCatalog: (nodeId: string) => Promise<ResourceCatalog>
  readonly onSave: (view: ViewDefinition, revision: number, byAgent: boolean) => Promise<ViewsRecord>
  readonly onDelete: (viewId: string, revision: number, byAgent: boolean) => Promise<ViewsRecord>
  readonly onPreview?: (
    viewId: string,
    actionId: string,
    revision: number,
    input: OperationInput,
    byAgent: boolean,
    expectedBinding: string,
  ) => Promise<OperationPreview>
  readonly onGenerate?: (
    nodeIds: readonly string[],
    instructions: string,
    revision: number,
    automatic: boolean,
  ) => Promise<GeneratedView>
  readonly commands?: ResourceCommandsGateway
  readonly generationDrafts?: ViewRequestDrafts
  readonly lookupSelections?: LookupSelections
  readonly onDownload?: (request: ImageDownloadRequest, signal: AbortSignal) => Promise<'saved' | 'started'>
  /** Without a secret, this project's use of the key ends. */
  readonly onTurnAssign?: (key: TurnKeyRef, secret: string | undefined, signal: AbortSignal) => Promise<void>
  readonly onTurnCheck?: (
    key: TurnKeyRef,
    signal: AbortSignal,
    onProgress: (sentence: string) => void,
  ) => Promise<RelayObservation>
}

/** The one way by which views reach the backend, the desktop and what is stored. */
export type ViewsGateway = ViewsOperations & {
  readonly value: ViewsRecord
  readonly loading: boolean
  readonly error?: string
  /** The project that the views belong to. */
  readonly projectId?: string
  /** Another text whenever the design changes over which views are composed. */
  readonly compositionScope: string
}
