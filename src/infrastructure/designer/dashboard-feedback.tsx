import { Button, SmallButton } from '#design/button/button.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { FeedbackRow } from './feedback-row.tsx'
import type { DesignerController } from './use-infrastructure-designer.ts'

/** How far the selected resource's dashboard is. */
export function DashboardFeedback({ designer }: { readonly designer: DesignerController }) {
  const { node, preparation, readOnly, generateDashboard, prepareDefault } = designer
  if (!node || !preparation) return null
  const { busy, error, generation } = preparation
  const build = (byAgent: boolean) => generateDashboard(node.id, node.name, byAgent)
  return (
    <>
      {busy && (
        <FeedbackRow>
          <Spinner size="small" />
          {generation === 'sending' ? 'Sending dashboard request…' : 'Preparing dashboard…'}
        </FeedbackRow>
      )}
      {error && (
        <Callout variant="destructive" role="alert">
          <MwCalloutTitle>Couldn’t prepare the dashboard</MwCalloutTitle>
          <MwCalloutDescription>{error}</MwCalloutDescription>
          <MwCalloutActions>
            <SmallButton
              disabled={readOnly}
              onClick={(_, { source }) =>
                generation === 'available' ? build(source === 'agent') : prepareDefault(node.id, source === 'agent')
              }
            >
              Retry dashboard
            </SmallButton>
          </MwCalloutActions>
        </Callout>
      )}
      {generation === 'available' && !error && (
        <Callout>
          <MwCalloutTitle>Build a dashboard for {node.name}</MwCalloutTitle>
          <MwCalloutDescription>
            AI can turn this resource’s available actions into a dashboard. The request runs in project chat.
          </MwCalloutDescription>
          <MwCalloutActions>
            <Button size="small" disabled={readOnly} onClick={(_, { source }) => build(source === 'agent')}>
              Build dashboard
            </Button>
          </MwCalloutActions>
        </Callout>
      )}
      {generation === 'queued' && (
        <FeedbackRow>Dashboard requested in project chat. It will appear in the sidebar when ready.</FeedbackRow>
      )}
      {generation === 'unavailable' && (
        <FeedbackRow>No dashboard actions are connected for this resource yet.</FeedbackRow>
      )}
    </>
  )
}
