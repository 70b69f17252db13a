import { LinkButton } from '#design/button/link-button.tsx'
import { Meta } from '#design/type/text.tsx'

type SendFailureNoticeProps = {
  /** Why it failed. */
  readonly problem?: string
  readonly onRetry: () => void
  readonly onDelete: () => void
}

/** Below a message that didn't go out. */
export const SendFailureNotice = ({ problem, onRetry, onDelete }: SendFailureNoticeProps) => (
  <Meta as="p" role="alert">
    Not sent. {problem && `${problem} `}
    <LinkButton data-agent-confirm="Sends this message as you" onClick={onRetry}>
      Try again
    </LinkButton>
    {' · '}
    <LinkButton data-agent-confirm="Deletes this message" onClick={onDelete}>
      Delete
    </LinkButton>
  </Meta>
)
