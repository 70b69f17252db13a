import { Spinner } from '#design/indicators/spinner.tsx'
import { Note, Text } from '#design/type/text.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { CallMemberTile } from './call-tiles.tsx'

type MessageProps = { readonly title: string; readonly hint?: string }

/** Says on the stage what somebody does, or what one waits for. */
export const CallStageMessage = ({
  member,
  ringing,
  ...message
}: MessageProps & { readonly member: AvatarMember; readonly ringing?: boolean }) => (
  <>
    <CallMemberTile member={member} plain ringing={ringing} />
    <StageText {...message} />
  </>
)

export const CallStageWait = (message: MessageProps) => (
  <>
    <Spinner size="large" role="presentation" aria-hidden />
    <StageText {...message} />
  </>
)

export const StageText = ({ title, hint }: MessageProps) => (
  <>
    <Text as="p" variant="title" role="status">
      {title}
    </Text>
    {hint && <Note>{hint}</Note>}
  </>
)
