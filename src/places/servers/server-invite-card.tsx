import * as stylex from '@stylexjs/stylex'
import { Avatar, MwAvatarFallback } from '#design/avatar/avatar.tsx'
import { Button } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { Card } from '#design/card/card.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { entrances } from '#design/motion/entrances.ts'
import { Text } from '#design/type/text.tsx'
import { ServerTile } from './server-tile.tsx'

/** What an invitation shows before it is accepted. */
export type ServerInvite = {
  /** The server's. */
  readonly id: string
  readonly name: string
  readonly icon?: string
  /** The name of whoever invited. */
  readonly inviter: string
  readonly members: number
}

type ServerInviteCardProps = {
  /** Nothing while it is read; null when it doesn't work. */
  readonly invite: ServerInvite | null | undefined
  readonly joining?: boolean
  readonly onJoin: () => void
  readonly onDismiss: () => void
}

/** An invitation to a server. */
export function ServerInviteCard({ invite, joining = false, onJoin, onDismiss }: ServerInviteCardProps) {
  return (
    <Card className={card}>
      <MwStack gap={6} align="center" padding={6}>
        {invite === undefined && <Loading />}
        {invite === null && <Broken />}
        {invite && <Invitation invite={invite} />}
        <MwRow justify="center">
          {invite !== null && (
            <Button
              // A button that comes into use takes the focus like a new one.
              key={invite ? 'ready' : 'loading'}
              autoFocus={invite !== undefined}
              disabled={!invite || joining}
              aria-busy={joining}
              onClick={() => onJoin()}
            >
              <MwButtonSpinner />
              {joining ? 'Joining…' : 'Join server'}
            </Button>
          )}
          {invite === null ? (
            <Button key="home" variant="outline" autoFocus onClick={() => onDismiss()}>
              Go home
            </Button>
          ) : (
            <Button variant="ghost" onClick={() => onDismiss()}>
              Not now
            </Button>
          )}
        </MwRow>
      </MwStack>
    </Card>
  )
}

const Invitation = ({ invite }: { readonly invite: ServerInvite }) => (
  <MwStack gap={3} align="center" className={centred}>
    <ServerTile server={invite} />
    <Text muted>{invite.inviter} invited you to join</Text>
    <Text as="h1" variant="pageTitle">
      {invite.name}
    </Text>
    <Text muted>{invite.members === 1 ? '1 member' : `${invite.members} members`}</Text>
  </MwStack>
)

const Broken = () => (
  <MwStack gap={3} align="center" className={centred}>
    <Avatar size="large">
      <MwAvatarFallback>
        <MwIcon name="link" size="large" />
      </MwAvatarFallback>
    </Avatar>
    <Text as="h1" variant="pageTitle">
      This invite doesn't work
    </Text>
    <Text muted>It may have ended, been used up or revoked, or gone with its server. Ask for a new link.</Text>
  </MwStack>
)

const Loading = () => (
  <MwStack role="group" aria-label="Loading invite" gap={3} align="center" className={centred}>
    <Skeleton variant="avatar" size="large" />
    <Skeleton size="large" length="medium" />
    <Skeleton variant="block" size="medium" length="long" />
    <Skeleton size="large" length="short" />
  </MwStack>
)

const styles = stylex.create({
  card: { marginInline: 'auto', maxWidth: '26rem', width: '100%' },
  centred: { textAlign: 'center' },
})

const { className: card } = stylex.props(styles.card, entrances.rise)
const { className: centred } = stylex.props(styles.centred)
