import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { Callout, MwCalloutTitle } from '../notices/callout.tsx'
import { MwMessageApproval, MwMessageApprovalCode, MwMessageApprovalNote, MwMessageApprovalTitle } from './approval.tsx'
import {
  MwMessageCollapsible,
  MwMessageFoldLine,
  MwMessageFoldLineHeader,
  MwMessageFoldLineStrong,
  MwMessageFoldLineText,
  MwMessageFoldLineTime,
} from './fold-line.tsx'
import { MwMessageActionRow } from './line-parts.tsx'
import { MwMessageOutcome } from './outcome.tsx'

const record = (
  <MwMessageFoldLine>
    <MwMessageFoldLineHeader>
      <MwMessageFoldLineText>
        <MwMessageFoldLineStrong>Mara</MwMessageFoldLineStrong> started a thread
      </MwMessageFoldLineText>
    </MwMessageFoldLineHeader>
    <MwMessageCollapsible>Make the sidebar remember its width.</MwMessageCollapsible>
  </MwMessageFoldLine>
)

export const examples = {
  'a request': (
    <MwMessageApproval aria-label="Approval">
      <MwMessageApprovalTitle>Release helper wants to run a command</MwMessageApprovalTitle>
      <MwMessageApprovalCode>npm run release -- --channel=stable</MwMessageApprovalCode>
      <MwMessageApprovalNote icon={<MwIcon name="server" size="small" />}>On the build server</MwMessageApprovalNote>
      <MwMessageApprovalNote icon={<MwIcon name="alert" size="small" />} tone="destructive" strong>
        This can’t be taken back
      </MwMessageApprovalNote>
      <MwMessageActionRow>
        <Button size="small">Approve</Button>
        <Button size="small" variant="secondary">
          Deny
        </Button>
      </MwMessageActionRow>
    </MwMessageApproval>
  ),
  outcomes: (
    <div>
      <MwMessageOutcome outcome="approved" time={<MwMessageFoldLineTime>09:41</MwMessageFoldLineTime>}>
        <MwMessageFoldLineStrong>Mara</MwMessageFoldLineStrong> approved
      </MwMessageOutcome>
      <MwMessageOutcome outcome="declined" detail="Not before the weekend." defaultOpen>
        <MwMessageFoldLineStrong>Tomás</MwMessageFoldLineStrong> denied
      </MwMessageOutcome>
    </div>
  ),
  records: record,
  'in a callout': (
    <Callout variant="warning">
      <MwCalloutTitle>The build is old</MwCalloutTitle>
      {record}
    </Callout>
  ),
}
