import { Button } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { FeedbackRow } from './feedback-row.tsx'
import { detailsOf } from './resource-location.ts'
import type { DesignerController } from './use-infrastructure-designer.ts'

type Props = { readonly designer: DesignerController }

/** What the look for resources in the repository has come to. */
export function DiscoveryFeedback({ designer: { controller, readOnly, scanning, discover } }: Props) {
  const { discovery, onUseDiscovery, onDiscover } = controller
  const hasFailed = discovery?.status === 'error'
  if (!scanning && !hasFailed && !onUseDiscovery) return null
  const actions = onUseDiscovery ? (
    <Button variant="outline" size="small" disabled={readOnly} onClick={onUseDiscovery}>
      Review updates
    </Button>
  ) : (
    hasFailed &&
    onDiscover && (
      <Button
        variant="ghost"
        size="small"
        disabled={readOnly}
        onClick={(_, { source }) => discover(source === 'agent')}
      >
        Try again
      </Button>
    )
  )
  return (
    <FeedbackRow actions={actions}>
      {scanning
        ? 'Looking for resources…'
        : hasFailed
          ? 'Couldn’t check for resources.'
          : 'Updates are available from your project.'}
    </FeedbackRow>
  )
}

export function SaveFeedback({ designer: { controller, cannotSave, save } }: Props) {
  const { conflict, saveError, onReload, onSave } = controller
  if (!conflict && !saveError) return null
  const actions =
    conflict && onReload ? (
      <Button variant="outline" size="small" onClick={onReload}>
        Load latest design
      </Button>
    ) : (
      onSave && (
        <Button
          variant="outline"
          size="small"
          disabled={cannotSave}
          onClick={(_, { source }) => void save(source === 'agent')?.catch(isShown)}
        >
          Retry save
        </Button>
      )
    )
  return (
    <FeedbackRow role="alert" actions={actions}>
      {conflict ?? saveError}
    </FeedbackRow>
  )
}

/** This row tells of it. */
const isShown = () => {}

/** What another resource than the open one still lacks. */
export function FieldIssueFeedback({ designer: { fieldIssues, location, navigate } }: Props) {
  const [issue] = fieldIssues
  if (!issue || issue.id === location.selected) return null
  const fix = (
    <Button variant="ghost" size="small" onClick={() => navigate(detailsOf(issue.id))}>
      Fix
    </Button>
  )
  return <FeedbackRow actions={fix}>{issue.message}</FeedbackRow>
}

/** Asks before a file with changes is left. */
export function LeaveGuard({ designer: { dirtyFile, setDirtyFile, leavingFile, setLeavingFile } }: Props) {
  if (!leavingFile) return null
  const stay = () => setLeavingFile(undefined)
  return (
    <Callout variant="warning" role="alert">
      <MwCalloutTitle>You have unsaved changes</MwCalloutTitle>
      <MwCalloutDescription>
        {dirtyFile.persisted
          ? 'Your draft will be kept on this device. Save it when you return.'
          : 'Return to this resource to save your changes before leaving.'}
      </MwCalloutDescription>
      <MwCalloutActions>
        <Button variant="outline" size="small" onClick={stay}>
          Keep editing
        </Button>
        {dirtyFile.persisted && (
          <Button
            variant="outline"
            size="small"
            onClick={() => {
              stay()
              setDirtyFile(false)
              leavingFile.go()
            }}
          >
            Leave and keep draft
          </Button>
        )}
      </MwCalloutActions>
    </Callout>
  )
}

export function NoticeRow({ designer: { notice, setNotice } }: Props) {
  if (!notice) return null
  const dismiss = <IconButton icon="close" iconSize="small" aria-label="Dismiss notice" onClick={() => setNotice('')} />
  return <FeedbackRow actions={dismiss}>{notice}</FeedbackRow>
}
