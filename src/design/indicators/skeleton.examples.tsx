import { MwRow, MwStack } from '../layout/stacks.tsx'
import { Skeleton } from './skeleton.tsx'

export const examples = {
  'a message': (
    <MwRow wrap={false} align="start">
      <Skeleton variant="avatar" />
      <MwStack grow>
        <Skeleton length="short" />
        <Skeleton />
        <Skeleton length="long" />
      </MwStack>
    </MwRow>
  ),
  sizes: (
    <MwStack>
      <Skeleton size="small" />
      <Skeleton size="large" />
      <Skeleton variant="block" size="small" />
      <Skeleton variant="block" />
      <Skeleton variant="card" />
      <Skeleton variant="card" size="large" />
    </MwStack>
  ),
  avatars: (
    <MwRow>
      {(['extraSmall', 'small', 'medium', 'default', 'large'] as const).map(size => (
        <Skeleton key={size} variant="avatar" size={size} />
      ))}
    </MwRow>
  ),
}
