import { QuietButton, SmallButton } from '#design/button/button.tsx'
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
    <SmallButton disabled={readOnly} onClick={onUseDiscovery}>
      Review updates
    </SmallButton>
  ) : (
    hasFailed &&
    onDiscover && (
      <QuietButton disabled={readOnly} onClick={(_, { source }) => discover(source === 'agent')}>
        Try again
      </QuietButton>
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
      <SmallButton onClick={onReload}>Load latest design</SmallButton>
    ) : (
      onSave && (
        <SmallButton disabled={cannotSave} onClick={(_, { source }) => void save(source === 'agent')?.catch(isShown)}>
          Retry save
        </SmallButton>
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
  const fix = <QuietButton onClick={() => navigate(detailsOf(issue.id))}>Fix</QuietButton>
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
        <SmallButton onClick={stay}>Keep editing</SmallButton>
        {dirtyFile.persisted && (
          <SmallButton
            onClick={() => {
              stay()
              setDirtyFile(false)
              leavingFile.go()
            }}
          >
            Leave and keep draft
          </SmallButton>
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
