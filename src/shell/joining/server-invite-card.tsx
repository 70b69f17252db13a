import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MutedText, PageTitle } from '#design/type/text.tsx'
import { ServerTile } from '#src/places/servers/server-tile.tsx'
import type { InvitePreview } from './invite-preview.ts'
import { BrokenLink, DismissButton, JoinButton, JoinButtons, JoinCard, JoinCardTexts } from './join-card.tsx'

type ServerInviteCardProps = {
  /** Nothing while it is read; null when it doesn't work. */
  readonly invite: InvitePreview | null | undefined
  readonly joining?: boolean
  readonly onJoin: () => void
  readonly onDismiss: () => void
}

/** An invitation to a server. */
export const ServerInviteCard = ({ invite, joining = false, onJoin, onDismiss }: ServerInviteCardProps) => (
  <JoinCard>
    {invite === undefined && <Loading />}
    {invite === null && <Broken />}
    {invite && <Invitation invite={invite} />}
    <JoinButtons>
      {invite !== null && (
        <JoinButton
          // A button that comes into use takes the focus like a new one.
          key={invite ? 'ready' : 'loading'}
          label="Join server"
          busyLabel="Joining…"
          confirm="Joins this server as you"
          busy={joining}
          disabled={!invite}
          onClick={onJoin}
        />
      )}
      <DismissButton key={String(invite === null)} isOnly={invite === null} onClick={onDismiss} />
    </JoinButtons>
  </JoinCard>
)

const Invitation = ({ invite }: { readonly invite: InvitePreview }) => (
  <JoinCardTexts>
    <ServerTile server={invite} />
    <MutedText>{invite.inviter} invited you to join</MutedText>
    <PageTitle>{invite.name}</PageTitle>
    <MutedText>{invite.members === 1 ? '1 member' : `${invite.members} members`}</MutedText>
  </JoinCardTexts>
)

const Broken = () => (
  <BrokenLink title="This invite doesn't work">
    It may have ended, been used up or revoked, or gone with its server. Ask for a new link.
  </BrokenLink>
)

const Loading = () => (
  <JoinCardTexts role="group" aria-label="Loading invite">
    <Skeleton variant="avatar" size="large" />
    <Skeleton size="large" length="medium" />
    <Skeleton variant="block" size="medium" length="long" />
    <Skeleton size="large" length="short" />
  </JoinCardTexts>
)
