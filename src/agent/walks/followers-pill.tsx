import * as stylex from '@stylexjs/stylex'
import { Button, QuietButton, SmallButton } from '#design/button/button.tsx'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import type { Follower, FollowMode } from './follow-mode.ts'
import { Pill } from './pill.tsx'

type FollowersPillProps = { readonly followers: readonly Follower[]; readonly onKick: FollowMode['kickFollower'] }

/** Says who follows this person's view, and sends them away. */
export function FollowersPill({ followers, onKick }: FollowersPillProps) {
  const [first, ...others] = followers
  if (!first) return null
  return (
    <Pill data-slot="followers-pill">
      <MwIcon name="eye" />
      {others.length === 0 ? (
        <>
          {`Followed by ${first.name}`}
          <StopButton follower={first} size="small" onKick={onKick} />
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
                  <StopButton follower={follower} size="extra-small" onKick={onKick} />
                </MwRow>
              ))}
            </MwStack>
            <SmallButton onClick={() => onKick()}>Stop all</SmallButton>
          </MwPopoverContent>
        </PopoverRoot>
      )}
    </Pill>
  )
}

type StopProps = Pick<FollowersPillProps, 'onKick'> & {
  readonly follower: Follower
  readonly size: 'small' | 'extra-small'
}

const StopButton = ({ follower: { id, name }, size, onKick }: StopProps) => (
  <Button size={size} variant="ghost" aria-label={`Stop ${name} from following you`} onClick={() => onKick(id)}>
    Stop
  </Button>
)

const styles = stylex.create({ list: { padding: 0 } })
