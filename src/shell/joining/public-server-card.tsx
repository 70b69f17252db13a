import * as stylex from '@stylexjs/stylex'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MutedText, PageTitle, Text } from '#design/type/text.tsx'
import { ServerTile } from '#src/places/servers/server-tile.tsx'
import { DismissButton, JoinButton, JoinButtons, JoinCard, JoinCardTexts } from './join-card.tsx'
import { countsLine, type PublicServer } from './public-server.ts'
import { RulesBox } from './rules-box.tsx'

type PublicServerCardProps = {
  /** Nothing while it is read, null when there is none. */
  readonly server: PublicServer | null | undefined
  readonly joining: boolean
  readonly onJoin: () => void
  readonly onDismiss: () => void
}

/** A public server, to somebody who may join it. */
export const PublicServerCard = ({ server, joining, onJoin, onDismiss }: PublicServerCardProps) => (
  <JoinCard>
    {server === undefined && <LoadingServer />}
    {server === null && (
      <JoinCardTexts>
        <PageTitle>There's no public server here</PageTitle>
        <MutedText>It may be private, or gone. Ask someone in it for an invite.</MutedText>
      </JoinCardTexts>
    )}
    {server && <AboutServer {...server} />}
    <JoinButtons>
      {server !== null && (
        <JoinButton
          key={server ? 'known' : 'loading'}
          label="Join server"
          busyLabel="Joining…"
          confirm="Joins this server as you"
          busy={joining}
          disabled={!server}
          onClick={onJoin}
        />
      )}
      <DismissButton key={String(server === null)} isOnly={server === null} onClick={onDismiss} />
    </JoinButtons>
  </JoinCard>
)

const LoadingServer = () => (
  <JoinCardTexts role="status" aria-label="Loading server">
    <Skeleton variant="avatar" size="large" />
    <Skeleton variant="block" length="medium" />
    <Skeleton length="short" />
  </JoinCardTexts>
)

const AboutServer = (server: PublicServer) => (
  <>
    <JoinCardTexts>
      <ServerTile server={server} />
      <PageTitle>{server.name}</PageTitle>
      <MutedText>{countsLine(server)}</MutedText>
    </JoinCardTexts>
    {server.description && <Text as="p">{server.description}</Text>}
    {server.rules && (
      <MwStack {...stylex.props(styles.rules)}>
        <Text variant="fieldLabel">Rules</Text>
        <RulesBox>{server.rules}</RulesBox>
      </MwStack>
    )}
  </>
)

const styles = stylex.create({ rules: { textAlign: 'start', width: '100%' } })
