import { Button } from '#design/button/button.tsx'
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
    <Button variant="link" size="inline" onClick={onRetry}>
      Try again
    </Button>
    {' · '}
    <Button variant="link" size="inline" data-agent-confirm="Deletes this message" onClick={onDelete}>
      Delete
    </Button>
  </Meta>
)
