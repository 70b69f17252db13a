import * as stylex from '@stylexjs/stylex'
import { Button, SmallButton } from '#design/button/button.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import type { DesignerInputs } from './designer-inputs.ts'
import { DesignerDialog } from './designer-dialog.tsx'
import { DesignerStage } from './designer-stage.tsx'
import { DesignerToolbar } from './designer-toolbar.tsx'
import { DashboardFeedback } from './dashboard-feedback.tsx'
import { DiscoveryFeedback, FieldIssueFeedback, LeaveGuard, NoticeRow, SaveFeedback } from './designer-feedback.tsx'
import { useInfrastructureDesigner } from './use-infrastructure-designer.ts'
import { useKeptFocus } from './use-kept-focus.ts'

/** A project's infrastructure: what it is designed to be, and what is seen of it. */
export function InfrastructureDesigner(inputs: DesignerInputs) {
  const designer = useInfrastructureDesigner(inputs)
  const { loading, loadError, entryRef } = inputs
  const { node, edge, location } = designer
  const keptFocus = useKeptFocus(location.view === 'details' ? node?.id : edge?.id)
  return (
    <div ref={entryRef} {...stylex.props(styles.designer)}>
      {loading || loadError ? (
        <DesignerLoadState {...inputs} />
      ) : (
        <>
          <section {...keptFocus} aria-label="Infrastructure workspace" {...stylex.props(styles.designer)}>
            <DesignerRefreshError {...inputs} />
            <DesignerToolbar designer={designer} />
            <DiscoveryFeedback designer={designer} />
            <SaveFeedback designer={designer} />
            <FieldIssueFeedback designer={designer} />
            <LeaveGuard designer={designer} />
            <DashboardFeedback designer={designer} />
            <DesignerStage designer={designer} />
            <NoticeRow designer={designer} />
          </section>
          <DesignerDialog designer={designer} />
        </>
      )}
    </div>
  )
}

function DesignerLoadState({ loadError, onRetryLoad }: DesignerInputs) {
  if (!loadError) return <EmptyState icon="spinner" title="Loading…" />
  return (
    <EmptyState
      icon="rotate"
      title="Couldn’t load infrastructure"
      description="Your design is still saved. Try opening it again."
      action={onRetryLoad && <Button onClick={onRetryLoad}>Try again</Button>}
    />
  )
}

function DesignerRefreshError({ refreshError, onRetryRefresh }: DesignerInputs) {
  if (!refreshError) return null
  return (
    <Callout variant="destructive" role="alert">
      <MwCalloutTitle>Couldn’t refresh infrastructure</MwCalloutTitle>
      <MwCalloutDescription>{refreshError}</MwCalloutDescription>
      {onRetryRefresh && (
        <MwCalloutActions>
          <SmallButton onClick={onRetryRefresh}>Try again</SmallButton>
        </MwCalloutActions>
      )}
    </Callout>
  )
}

const styles = stylex.create({
  designer: {
    display: 'flex',
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    minHeight: 0,
    minWidth: 0,
    outlineStyle: 'none',
  },
})
