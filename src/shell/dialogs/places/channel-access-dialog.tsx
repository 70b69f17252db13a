import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutDescription } from '#design/notices/callout.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { MutedText } from '#design/type/text.tsx'
import { memberLook } from '#src/people/looks/member-look.ts'
import type { ChatNativeMember } from '#src/places/directory/chat-member.ts'
import { type ChannelAccess, personSubject, roleSubject, roleSubjects } from './channel-access.ts'
import { ViewersPicker } from './viewers-picker.tsx'

type ChannelAccessDialogProps = {
  readonly name: string
  readonly project: boolean
  readonly serverId: string
  readonly isPrivate: boolean
  /** Who may see it while it is private; nothing while that is read. */
  readonly viewers: readonly string[] | undefined
  /** They couldn't be read. */
  readonly onRetry?: () => void
  readonly people: readonly ChatNativeMember[]
  /** Who changes it. */
  readonly viewerId: string
  /** `before`: those of the viewers who were shown. */
  readonly onSave: (next: ChannelAccess, before: readonly string[]) => void
  readonly onClose: () => void
}

/** Opens a channel to everyone in its server, or to those who are picked. */
export function ChannelAccessDialog(props: ChannelAccessDialogProps) {
  const { name, project, serverId, viewers, onRetry, onSave, onClose } = props
  const [chosen, setChosen] = useState<boolean>()
  const isPrivate = chosen ?? props.isPrivate
  const [changed, setChanged] = useState<readonly string[]>()

  const roles = roleSubjects(serverId)
  const people = props.people
    .filter(({ role }) => role === 'member')
    .map(person => ({ subject: personSubject(person.id), member: memberLook(person) }))
  const choices = [...roles, ...people].map(({ subject }) => subject)
  const before = viewers?.filter(subject => choices.includes(subject))
  const own = personSubject(props.viewerId)
  // The user who makes a channel private keeps access, unless they take it away themselves.
  const first = before && !props.isPrivate && choices.includes(own) ? [...new Set([own, ...before])] : before
  const picked = changed ?? first
  const viewer = props.people.find(({ id }) => id === props.viewerId)
  const ways = [own, ...(viewer?.roles ?? []).map(role => roleSubject(serverId, role))]
  const isShutOut = isPrivate && picked && choices.includes(own) && !picked.some(subject => ways.includes(subject))
  const kind = project ? 'project' : 'channel'
  const save = () => {
    if (chosen === undefined && !changed) onClose()
    else if (picked && before) onSave({ private: isPrivate, viewers: isPrivate ? picked : [] }, before)
  }

  return (
    <OpenDialog onClose={onClose} data-follow-ignore="">
      <DialogHeading title={`Who can see ${project ? name : `#${name}`}`}>
        {isPrivate
          ? `Only the people and roles you pick can see this ${kind}. The owner and admins can always see it.`
          : `Everyone in the server can see this ${kind}.`}
      </DialogHeading>
      <MwRow>
        <SegmentedControl
          aria-label="Who can see it"
          value={isPrivate ? 'chosen' : 'everyone'}
          onValueChange={value => setChosen(value === 'chosen')}
        >
          <MwSegmentedControlItem value="everyone">Everyone</MwSegmentedControlItem>
          <MwSegmentedControlItem value="chosen">Chosen people</MwSegmentedControlItem>
        </SegmentedControl>
      </MwRow>
      {isPrivate && (
        <ViewersPicker roles={roles} people={people} picked={picked} onRetry={onRetry} onChange={setChanged} />
      )}
      {isShutOut && (
        <Callout variant="warning">
          <MwCalloutDescription>
            You aren’t picked. Once you save, you can’t see this {kind} any more, nor open it again.
          </MwCalloutDescription>
        </Callout>
      )}
      <MwDialogFooter justify="between">
        <MutedText>{isPrivate && picked && countText(picked.length)}</MutedText>
        <Button
          disabled={!picked}
          data-agent-confirm={
            isPrivate ? 'Changes who can read this channel' : 'Lets everybody on the server read this channel'
          }
          onClick={save}
        >
          Save
        </Button>
      </MwDialogFooter>
    </OpenDialog>
  )
}

const countText = (count: number) => (count > 0 ? `${count} picked` : 'Only the owner and admins')
