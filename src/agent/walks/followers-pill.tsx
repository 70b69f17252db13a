import * as stylex from '@stylexjs/stylex'
import { Button, QuietButton, SmallButton } from '#design/button/button.tsx'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import type { Follower } from '../following/follow-stores.ts'
import { kickFollower } from '../following/leading.ts'
import { Pill } from './pill.tsx'

/** Says who follows this person's view, and sends them away. */
export function FollowersPill({ followers }: { readonly followers: readonly Follower[] }) {
  const [first, ...others] = followers
  if (!first) return null
  return (
    <Pill data-slot="followers-pill">
      <MwIcon name="eye" />
      {others.length === 0 ? (
        <>
          {`Followed by ${first.name}`}
          <StopButton follower={first} size="small" />
        </>
      ) : (
        <PopoverRoot>
          <PopoverTrigger aria-label={`Followed by ${followers.length} people`} render={<QuietButton />}>
            {`Followed by ${first.name.split(' ')[0]} +${others.length}`}
          </PopoverTrigger>
          <MwPopoverContent
            side="bottom"
            align="center"
            aria-label="People following you"
            data-agent-hidden=""
            data-follow-ignore=""
          >
            <MwStack as="ul" {...stylex.props(styles.list)}>
              {followers.map(follower => (
                <MwRow key={follower.id} as="li" justify="between" wrap={false}>
                  {follower.name}
                  <StopButton follower={follower} size="extra-small" />
                </MwRow>
              ))}
            </MwStack>
            <SmallButton onClick={() => kickFollower()}>Stop all</SmallButton>
          </MwPopoverContent>
        </PopoverRoot>
      )}
    </Pill>
  )
}

type StopProps = { readonly follower: Follower; readonly size: 'small' | 'extra-small' }

const StopButton = ({ follower: { id, name }, size }: StopProps) => (
  <Button size={size} variant="ghost" aria-label={`Stop ${name} from following you`} onClick={() => kickFollower(id)}>
    Stop
  </Button>
)

const styles = stylex.create({ list: { padding: 0 } })
