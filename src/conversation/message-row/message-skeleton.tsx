import * as stylex from '@stylexjs/stylex'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { Message, MwMessageAside, MwMessageBody, MwMessageHeader } from '#design/message/message.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'

const ROWS = [
  { name: 'medium', lines: ['60%'] },
  { name: 'short', lines: ['40%', '50%'] },
  { name: 'short', lines: ['80%'] },
  { name: 'medium', lines: ['33.3333%'] },
  { name: 'short', lines: ['66.6667%', '25%'] },
] as const

/** A history that loads quickly is there before this would be seen. */
const WAIT_STEPS = 8

/** Holds the place of a history that is loading. */
export const MessageSkeleton = ({ rows = ROWS.length }: { readonly rows?: number }) => (
  <div
    role="status"
    aria-label="Loading messages"
    {...stylex.props(styles.rows, entrances.fade, afterSteps(WAIT_STEPS))}
  >
    {ROWS.slice(0, rows).map(({ name, lines }, index) => (
      <Message key={index} aria-hidden="true">
        <MwMessageAside>
          <Skeleton variant="avatar" />
        </MwMessageAside>
        <MwMessageBody {...stylex.props(styles.lines)}>
          <MwMessageHeader {...stylex.props(styles.name)}>
            <Skeleton length={name} />
          </MwMessageHeader>
          {lines.map(width => (
            <Skeleton key={width} style={{ width }} />
          ))}
        </MwMessageBody>
      </Message>
    ))}
  </div>
)

const styles = stylex.create({
  lines: { gap: spaceTokens.size2, paddingBlock: spaceTokens.size1 },
  name: { marginBlockEnd: 0 },
  rows: { display: 'flex', flexDirection: 'column', gap: spaceTokens.size4, paddingBlock: spaceTokens.size2 },
})
