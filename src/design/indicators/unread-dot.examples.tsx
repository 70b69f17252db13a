import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { MwRow } from '../layout/stacks.tsx'
import { UnreadDot } from './unread-dot.tsx'

export const examples = {
  'in text': (
    <MwRow>
      <span>
        general <UnreadDot />
      </span>
      <span>
        random <UnreadDot tone="mention" />
      </span>
      <span>
        help <UnreadDot size="small" />
      </span>
    </MwRow>
  ),
  'in a corner': (
    <Button variant="ghost" size="icon" aria-label="Inbox">
      <MwIcon name="inbox" />
      <UnreadDot placement="corner" tone="mention" size="small" />
    </Button>
  ),
  'at the edge': (
    <div style={{ position: 'relative', marginInlineStart: 16 }}>
      <UnreadDot placement="edge" /> general
    </div>
  ),
}
