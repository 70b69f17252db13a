import * as stylex from '@stylexjs/stylex'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'

/** Takes the place of messages that are on their way. It comes only after a while: most are there before. */
export const WaitingRows = () => (
  <MwStack role="status" aria-label="Loading messages" gap={6} padding={4} {...slowly}>
    {(['medium', 'short', 'short', 'medium', 'short'] as const).map((length, index) => (
      <MwRow key={index} gap={3} wrap={false} align="start">
        <Skeleton variant="avatar" />
        <MwStack gap={2} grow>
          <Skeleton size="small" length={length} />
          <Skeleton length="long" />
        </MwStack>
      </MwRow>
    ))}
  </MwStack>
)

const slowly = { className: stylex.props(entrances.fade, afterSteps(8)).className }
