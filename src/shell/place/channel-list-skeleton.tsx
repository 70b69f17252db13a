import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwStack } from '#design/layout/stacks.tsx'

/** Holds the place of a server's channels. */
export const ChannelListSkeleton = () => (
  <MwStack role="status" aria-label="Loading channels" gap={4} paddingInline={2}>
    {(['short', 'medium', 'short', 'medium', 'short', 'medium'] as const).map((length, index) => (
      <Skeleton key={index} length={length} />
    ))}
  </MwStack>
)
