import * as stylex from '@stylexjs/stylex'
import { useEffect, useRef, useState } from 'react'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { SmallButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { Caption } from '#design/type/text.tsx'
import { AgentSurface } from '#src/agent/surfaces/agent-surface.tsx'
import type { GraphRequest } from '#src/agent/surfaces/surface-host.ts'
import { OperationHistory } from '../../resource-state/operation-history.tsx'
import { ViewsDescription } from '../../workspace/infrastructure-views.ts'
import type { ViewHost } from '../actions/open-view.ts'
import { ViewGraph } from '../graph/view-graph.tsx'
import { changedTableSources } from '../readings/changed-tables.ts'
import { isReadable } from '../readings/refresh-state.ts'
import { FormStatus, ReloadFormDialog } from './form-status.tsx'
import { ReadingsStatus } from './readings-status.tsx'
import { ReviewDialog } from './review-dialog.tsx'
import { useViewRuntime } from './use-view-runtime.ts'
import { ViewNotices } from './view-notices.tsx'

type ViewScreenProps = ViewHost & {
  /** The view in JSON. */
  readonly definition: string
}

/** A saved view with its live data, or a preview of one without. */
export const InfrastructureViewScreen = (props: ViewScreenProps) => <OpenView key={props.definition} {...props} />

function OpenView({ definition, ...host }: ViewScreenProps) {
  const { draft, gateway } = host
  const runtime = useViewRuntime(definition, host)
  const { view, readings, refresh, form, state, components, controls } = runtime
  const [isReloading, setReloading] = useState(false)
  const sources = view.sources.filter(isReadable)
  const covered = new Set(Object.values(components).flatMap(({ sourceIds }) => sourceIds))
  // The failed readings say so themselves.
  const isSaid = state.notice?.isRead && Object.values(readings).some(({ error }) => error)
  const hasPrivateActions = view.actions.some(({ client }) => client)

  const answers = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // The press may have been far below.
    if (state.notice) answers.current?.scrollIntoView({ block: 'nearest' })
  }, [state.notice])

  return (
    <ViewsDescription
      ref={runtime.element}
      view={draft ? '@draft' : view.id}
      data-infrastructure-view=""
      aria-label={view.title}
      {...stylex.props(styles.view)}
    >
      <MwRow as="header" justify="between" gap={2}>
        <MwHeading>{view.title}</MwHeading>
        {!draft && sources.length > 0 && (
          <SmallButton
            disabled={!refresh.canRefresh}
            onClick={(_, { source }) => controls.refreshAll(source === 'agent')}
          >
            <MwIcon name="rotate" size="small" />
            Refresh view
          </SmallButton>
        )}
      </MwRow>
      {draft && <Caption as="p">Preview · Save to load live readings.</Caption>}
      <div ref={answers} {...stylex.props(styles.answers)}>
        {!draft && sources.length > 0 && (
          <ReadingsStatus
            sources={sources}
            readings={readings}
            refresh={refresh}
            covered={covered}
            onRetry={(sourceId, byAgent) => controls.retry([sourceId], byAgent)}
          />
        )}
        <ViewNotices
          hasChangedTables={changedTableSources(view, readings).length > 0}
          notice={isSaid ? undefined : state.notice}
          formError={form.error}
        />
      </div>
      {state.running && (
        <SmallButton {...stylex.props(styles.cancel)} onClick={controls.cancelRunning}>
          <MwButtonSpinner />
          {hasPrivateActions ? 'Cancel TURN action' : 'Cancel download'}
        </SmallButton>
      )}
      {!draft &&
        Array.from(new Set(view.sources.map(({ nodeId }) => nodeId)), nodeId => (
          <OperationHistory
            key={nodeId}
            nodeId={nodeId}
            label={view.sources.find(source => source.nodeId === nodeId && source.label)?.label ?? nodeId}
            read={gateway.commands?.history}
          />
        ))}
      {view.formSource && !draft && <FormStatus form={form} busy={state.busy} onReload={() => setReloading(true)} />}
      <AgentSurface
        key={form.generation}
        messages={runtime.messages}
        surfaceId={view.id}
        privateActions={controls.privateActions}
        componentStates={runtime.componentStates}
        renderGraph={draft ? previewGraph : viewGraph}
        onEdit={controls.handleEdit}
        onAction={controls.handleAction}
        onRetryComponent={controls.retryComponent}
      />
      <ReloadFormDialog
        open={isReloading}
        isWaiting={state.busy || form.loading}
        onClose={() => setReloading(false)}
        onReload={() => {
          controls.reloadForm()
          setReloading(false)
        }}
      />
      <ReviewDialog review={state.review} onConfirm={controls.confirm} onClose={controls.closeReview} />
    </ViewsDescription>
  )
}

const viewGraph = (request: GraphRequest) => <ViewGraph {...request} />
/** An unsaved view leads to no other place, which would lose it. */
const previewGraph = (request: GraphRequest) => <ViewGraph {...request} onOpen={undefined} />

const styles = stylex.create({
  view: { display: 'grid', gap: spaceTokens.size4, gridTemplateColumns: 'minmax(0, 1fr)', minWidth: 0 },
  answers: {
    display: { default: 'grid', ':empty': 'none' },
    gap: spaceTokens.size4,
    gridTemplateColumns: 'minmax(0, 1fr)',
  },
  cancel: { justifySelf: 'start' },
})
